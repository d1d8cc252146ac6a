/** Shared by all rows, so that it loads once. */
export const loadMenuItems = () => import('./ConversationMenuItems.vue')
