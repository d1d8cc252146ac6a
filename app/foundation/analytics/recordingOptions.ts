import type { PostHogConfig } from 'posthog-js'
import { redactSecrets } from './redactSecrets'

/** Any other attribute may hold words, names or addresses. */
const LAYOUT_ATTRIBUTE = /^(class|style|dir|rel|type|_csstext|rr_\w+|data-(state|side|align))$/i

/** A masked recording shows the layout and the clicks: no words, no values of fields, no pictures. */
export const recordingOptions = (isMasked: boolean) =>
  ({
    maskAllInputs: isMasked,
    maskTextSelector: isMasked ? '*' : '.ph-mask',
    blockSelector: isMasked ? '.ph-no-capture, img, svg, canvas, iframe, input[type=file]' : '.ph-no-capture',
    maskAttributeFn: (name, value) =>
      !isMasked || LAYOUT_ATTRIBUTE.test(name) || /^(true|false)$/.test(value) ? redactSecrets(value) : '*',
    maskCapturedNetworkRequestFn: (request) => ({ ...request, name: redactSecrets(request.name) }),
    recordHeaders: false,
    recordBody: false,
  }) satisfies PostHogConfig['session_recording']
