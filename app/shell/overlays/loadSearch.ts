export const loadSearch = () => import('@/conversation/search/ChatSearchDialog.vue')
