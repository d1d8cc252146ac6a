import { readdirSync } from 'node:fs'
import type { HttpBindings } from '@hono/node-server'
import { Hono } from 'hono'
import { compress } from 'hono/compress'
import { cors } from 'hono/cors'
import { operations } from '../api/operations'
import { samplePicture } from './answers/samplePicture'
import { serveFile } from './files'
import { phoneUpdate } from './phoneUpdate'
import { createRepeatGuard } from './repeatedCalls'
import { type Route, ServiceError, type Services } from './route'
import type { TestControl } from './testing/control'

/** Serves every operation that a file in `routes/` answers. */
export async function createHttp(services: Services, control?: TestControl) {
  const app = new Hono<{ Bindings: HttpBindings }>()
  const once = createRepeatGuard()
  app.use(
    cors({
      origin: services.appOrigins,
      credentials: true,
      maxAge: 7200,
      allowHeaders: [
        'authorization',
        'content-type',
        'idempotency-key',
        'locale',
        'x-user-location',
        'x-captcha-response',
      ],
    }),
  )

  app.use(compress({ contentTypeFilter: /^application\/json/ }))

  app.get('/health', (context) => context.text('ok'))
  app.get('/sample-picture/:seed', (context) => samplePicture(Number(context.req.param('seed'))))
  app.get('/files/:name', (context) => serveFile(services.store, context.req.param('name'), context.req.raw))
  app.route('/phone-update', phoneUpdate())
  if (control) app.route('/testing', control.routes)

  for (const { operation, handle, open } of await loadRoutes()) {
    app.on(operation.method, operation.path, async (context) => {
      const request = context.req.raw
      const user = await services.identify(request.headers.get('authorization')?.replace(/^Bearer /, ''))
      if (!user && !open) throw new ServiceError(401, 'UNAUTHORIZED')
      const call = {
        ...services,
        user: user ?? { uid: '', name: '', email: '' },
        request,
        params: context.req.param(),
        query: context.req.query(),
        form: undefined,
        ...(await readBody(request)),
      }
      const answer = () => services.store.transaction(() => handle(call))
      const perform = async (work: () => unknown = answer) => once(call, work)
      const response = control
        ? await control.play(
            {
              ...call,
              operation: nameOf(operation),
              cutConnection: () => context.env.incoming.socket.destroy(),
            },
            perform,
          )
        : await perform()
      if (response instanceof Response) return response
      return response === undefined ? context.body(null, 204) : context.json(response)
    })
  }

  app.notFound(() => errorResponse(new ServiceError(404, 'NOT_FOUND')))
  app.onError((error) => {
    if (error instanceof ServiceError) return errorResponse(error)
    console.error(error)
    return errorResponse(new ServiceError(500, 'INTERNAL_ERROR'))
  })
  return app
}

async function loadRoutes(): Promise<Route[]> {
  const files = readdirSync(new URL('./routes/', import.meta.url)).filter((name) => /^[^.]+\.ts$/.test(name))
  const modules = await Promise.all(files.map((name) => import(`./routes/${name.slice(0, -3)}.ts`)))
  const routes = modules.flatMap((module: { routes: Route[] }) => module.routes)
  const routed = new Set(routes.map(({ operation }) => operation))
  const missing = Object.entries(operations).filter(([, operation]) => !routed.has(operation))
  if (missing.length) throw new Error(`No route for ${missing.map(([name]) => name).join(', ')}`)
  return routes
}

const nameOf = (operation: Route['operation']) =>
  Object.entries(operations).find(([, each]) => each === operation)![0]

async function readBody(request: Request): Promise<{ body: unknown; form?: unknown }> {
  const type = request.headers.get('content-type') ?? ''
  try {
    if (type.startsWith('application/json')) {
      const body = JSON.parse(await request.text(), refuseNul)
      if (typeof body === 'object' && body !== null) return { body }
      throw new TypeError('not a record')
    }
    if (type.startsWith('multipart/form-data'))
      return { body: {}, form: Object.fromEntries(await request.formData()) }
  } catch (error) {
    if (error instanceof ServiceError) throw error
    throw new ServiceError(400, 'MALFORMED_REQUEST')
  }
  return { body: {} }
}

/** The database cuts a text at its first NUL. */
function refuseNul(_key: string, value: unknown) {
  if (typeof value === 'string' && value.includes('\0')) throw new ServiceError(422, 'TEXT_HAS_NUL')
  return value
}

function errorResponse({ status, code, formValidation }: ServiceError) {
  return Response.json({ status, code, message: code, formValidation }, { status })
}
