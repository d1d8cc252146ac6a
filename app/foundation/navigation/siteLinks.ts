export const SITE_ROUTES = {
  privacyPolicy: '/privacy-policy',
  termsOfService: '/tos',
  support: '/support',
  resetPassword: '/auth/reset-password',
  sharedConversation: (shareId: string) => `/shared/chat/${encodeURIComponent(shareId)}`,
  invitation: (invitationId: string) => `/invitation?id=${encodeURIComponent(invitationId)}`,
}

/** Empty until the operator has set them; screens hide what is empty. */
export const EXTERNAL_LINKS = {
  feedback: '',
  supportEmail: 'support@zorvan.example',
  x: '',
  instagram: '',
}
