import type { App } from 'vue'
import type { Router } from 'vue-router'

/** One step of the application's start; it may provide services for the steps after it. */
export type StartStep = (context: { app: App; router: Router }) => void | Promise<void>
