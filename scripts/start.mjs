// Starts the local service and the application; Ctrl-C ends both.
import { existsSync, readFileSync } from 'node:fs'
import concurrently from 'concurrently'

const port = Number(process.env.ZORVAN_PORT ?? 5100)
const app = `http://127.0.0.1:${port}`
const service = `http://127.0.0.1:${process.env.ZORVAN_SERVICE_PORT ?? 5101}`

/** 0 if nothing is there. */
const statusOf = (url) =>
  fetch(url).then(
    ({ status }) => status,
    () => 0,
  )

if ((await statusOf(app)) || (await statusOf(service))) {
  console.error(`${app} or ${service} is taken: free it, or set ZORVAN_PORT and ZORVAN_SERVICE_PORT`)
  process.exit(1)
}

const { result } = concurrently(
  [
    {
      name: 'service',
      command: 'tsx watch --clear-screen=false --include ./service --include ./api service/main.ts',
    },
    { name: 'app', command: 'vite --logLevel warn --clearScreen false' },
  ],
  { killOthersOn: ['failure', 'success'], prefixColors: ['magenta', 'blue'] },
)
let isOver = false
const end = result.then(
  () => 0,
  () => 1,
)
end.then(() => {
  isOver = true
})

async function answers(url) {
  while (!isOver && (await statusOf(url)) !== 200) await new Promise((resolve) => setTimeout(resolve, 200))
}

await Promise.all([answers(app), answers(`${service}/health`)])
if (!isOver) {
  const list = `${process.env.ZORVAN_DATA ?? '.data'}/sample-people.txt`
  const people = existsSync(list) ? readFileSync(list, 'utf8').trim() : `(${list} is missing)`
  console.log(`
  Zorvan              ${app}
  the mail it sends   ${service}/outbox

  Once you are signed in:
  as on a phone       ${app}/?as=phone  or  /?as=ios
  as on a desktop     ${app}/?as=desktop
  as in a browser     ${app}/?as=browser

  Sign in as one of these people, with the password beside the address:
${people.replaceAll(/^/gm, '  ')}

  Ctrl-C ends everything.
`)
}
process.exit(await end)
