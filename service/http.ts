import { readdirSync } from 'node:fs'
import { Hono } from 'hono'
import { cors } from 'hono/cors'
import { samplePicture } from './answers/samplePicture'
import { serveFile } from './files'
import { catalogue } from './models'
import { type Route, ServiceError, type Services } from './route'

/** Serves every operation that a file in `routes/` answers. */
export async function createHttp(services: Services, appOrigins: string[]) {
  const app = new Hono()
  app.use(
    cors({
      origin: appOrigins,
      credentials: true,
      allowHeaders: ['authorization', 'content-type', 'locale', 'x-user-location', 'x-captcha-response'],
    }),
  )

  app.get('/health', (context) => context.text('ok'))
  /** The public catalogue is read without the client. */
  app.get('/models', (context) => context.json({ data: catalogue }))
  app.get('/sample-picture/:seed', (context) => samplePicture(Number(context.req.param('seed'))))
  app.get('/files/:name', (context) => serveFile(services.store, context.req.param('name')))

  for (const { operation, handle, open } of await loadRoutes()) {
    app.on(operation.method, operation.path, async (context) => {
      const request = context.req.raw
      const user = await services.identify(request.headers.get('authorization')?.replace(/^Bearer /, ''))
      if (!user && !open) throw new ServiceError(401, 'UNAUTHORIZED')
      const isJson = request.headers.get('content-type')?.startsWith('application/json')
      const isForm = request.headers.get('content-type')?.startsWith('multipart/form-data')
      const answer = await handle({
        ...services,
        user: user ?? { uid: '', name: '', email: '' },
        request,
        params: context.req.param(),
        query: context.req.query(),
        body: isJson ? await request.json() : undefined,
        form: isForm ? Object.fromEntries(await request.formData()) : undefined,
      })
      if (answer instanceof Response) return answer
      return answer === undefined ? context.body(null, 204) : context.json(answer)
    })
  }

  app.onError((error) => {
    const known = error instanceof ServiceError
    if (!known) console.error(error)
    const status = known ? error.status : 500
    const code = known ? error.code : 'INTERNAL_ERROR'
    const formValidation = known ? error.formValidation : undefined
    return Response.json({ status, code, message: code, formValidation }, { status })
  })
  return app
}

async function loadRoutes(): Promise<Route[]> {
  const files = readdirSync(new URL('./routes/', import.meta.url)).filter((name) => /^[^.]+\.ts$/.test(name))
  const modules = await Promise.all(files.map((name) => import(`./routes/${name.slice(0, -3)}.ts`)))
  return modules.flatMap((module: { routes: Route[] }) => module.routes)
}
