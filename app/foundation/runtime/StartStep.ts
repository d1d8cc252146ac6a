import type { App } from 'vue'
import type { Router } from 'vue-router'

/** A step of the app's start. It may provide services for later steps. */
export type StartStep = (context: { app: App; router: Router }) => void | Promise<void>
