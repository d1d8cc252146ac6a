import { runtimeConfig } from '../runtime/runtimeConfig'

export const SITE_ROUTES = {
  privacyPolicy: '/privacy-policy',
  termsOfService: '/tos',
  support: '/support',
  resetPassword: '/auth/reset-password',
  sharedConversation: (shareId: string) => `/shared/chat/${encodeURIComponent(shareId)}`,
  invitation: (invitationId: string) => `/invitation?id=${encodeURIComponent(invitationId)}`,
}

/** Set by the deployment. Screens hide unset links. */
export const EXTERNAL_LINKS = {
  get feedback() {
    return runtimeConfig().EXTERNAL_LINKS.feedback ?? ''
  },
  get supportEmail() {
    return runtimeConfig().EXTERNAL_LINKS.supportEmail ?? ''
  },
  get privacyEmail() {
    return runtimeConfig().EXTERNAL_LINKS.privacyEmail || this.supportEmail
  },
  /** The third-party source of the models' benchmarks. */
  get benchmarks() {
    return runtimeConfig().EXTERNAL_LINKS.benchmarks ?? ''
  },
  get x() {
    return runtimeConfig().EXTERNAL_LINKS.x ?? ''
  },
  get instagram() {
    return runtimeConfig().EXTERNAL_LINKS.instagram ?? ''
  },
}
