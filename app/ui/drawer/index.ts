// A drawer inside another finds its parent by itself. `DrawerNested` only makes that visible.
export { default as Drawer, default as DrawerNested } from './Drawer.vue'
export { default as DrawerClose } from './DrawerClose.vue'
export { default as DrawerContent } from './DrawerContent.vue'
export { default as DrawerDescription } from './DrawerDescription.vue'
export { default as DrawerFooter } from './DrawerFooter.vue'
export { default as DrawerHeader } from './DrawerHeader.vue'
export { default as DrawerTitle } from './DrawerTitle.vue'
export { default as DrawerTrigger } from './DrawerTrigger.vue'
