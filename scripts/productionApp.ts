// The production bundle with a local service behind it, for measurements and for the check that it starts.
import { execFileSync, spawn } from 'node:child_process'

/** Builds and keeps everything in `folder`, since `dist/` may hold a build for the real backend. */
export async function startProductionApp({ port, folder }: { port: number; folder: string }) {
  const app = `http://127.0.0.1:${port}`
  if (await isAnswering(app)) throw new Error(`${app} is taken: stop that server, or set ZORVAN_PORT`)
  const site = `${folder}/site`
  const env = {
    ...Object.fromEntries(Object.entries(process.env).filter(([name]) => !name.startsWith('ZORVAN_'))),
    ZORVAN_PORT: String(port),
    ZORVAN_SERVICE_PORT: String(port + 1),
    ZORVAN_DATA: `${folder}/data`,
  }
  const vite = ['node_modules/vite/bin/vite.js']
  execFileSync('node', [...vite, 'build', '--outDir', site, '--logLevel', 'warn'], { stdio: 'inherit', env })
  const processes = [
    spawn('node', [...vite, 'preview', '--outDir', site, '--bypass-lock'], { env, stdio: 'ignore' }),
    spawn('node', ['--import', 'tsx', 'service/main.ts'], {
      env: { ...env, ZORVAN_TESTING: 'on' },
      stdio: 'ignore',
    }),
  ]
  const stop = () => {
    for (const child of processes) child.kill()
  }
  process.once('exit', stop)
  await answers(app)
  await answers(`http://127.0.0.1:${port + 1}/health`)
  return { app, service: `http://127.0.0.1:${port + 1}`, site, stop }
}

const isAnswering = (url: string) =>
  fetch(url).then(
    ({ ok }) => ok,
    () => false,
  )

async function answers(url: string) {
  const deadline = Date.now() + 60_000
  while (Date.now() < deadline) {
    if (await isAnswering(url)) return
    await new Promise((resolve) => setTimeout(resolve, 100))
  }
  throw new Error(`${url} does not answer`)
}
