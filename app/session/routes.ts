import type { RouteRecordRaw } from 'vue-router'

const standalone = { layout: 'standalone-wide', goBackSkip: true } as const

export const routes: RouteRecordRaw[] = [
  { path: '/auth', redirect: (to) => ({ path: '/auth/sign-in', query: to.query, hash: to.hash }) },
  {
    path: '/auth/sign-in',
    name: 'sign-in',
    component: () => import('./pages/SignInPage.vue'),
    meta: { ...standalone, guards: ['guest'] },
  },
  {
    path: '/auth/sign-up',
    name: 'sign-up',
    component: () => import('./pages/SignUpPage.vue'),
    meta: { ...standalone, guards: ['guest'] },
  },
  {
    path: '/auth/forgot-password',
    name: 'forgot-password',
    component: () => import('./pages/ForgotPasswordPage.vue'),
    meta: { ...standalone, guards: ['guest'] },
  },
  {
    path: '/auth/reset-password',
    name: 'reset-password',
    component: () => import('./pages/ResetPasswordPage.vue'),
    meta: standalone,
  },
  {
    path: '/auth/verify-email',
    name: 'verify-email',
    component: () => import('./pages/VerifyEmailPage.vue'),
    meta: standalone,
  },
  {
    path: '/auth/handoff',
    alias: '/desktop-auth',
    name: 'handoff',
    component: () => import('./handoff/HandoffPage.vue'),
    meta: standalone,
  },
  {
    path: '/auth/handoff/complete',
    alias: '/desktop-auth/complete',
    name: 'handoff-complete',
    component: () => import('./handoff/HandoffCompletePage.vue'),
    meta: standalone,
  },
]
