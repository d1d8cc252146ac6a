// Installs what is missing before `npm start`, `npm test` and `npm run bench`. Uses Node alone.
import { execFileSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { existsSync, readFileSync, writeFileSync } from 'node:fs'

const run = (command, args) => execFileSync(command, args, { stdio: 'inherit' })

const stamp = 'node_modules/.installed'
const lock = () => createHash('sha256').update(readFileSync('package-lock.json')).digest('hex')

if (!existsSync(stamp) || readFileSync(stamp, 'utf8') !== lock()) {
  console.log('Installing packages …')
  try {
    run('npm', ['ci', '--loglevel=error'])
  } catch {
    run('npm', ['install', '--loglevel=error'])
  }
  writeFileSync(stamp, lock())
}

if (process.argv.includes('--browser')) {
  const { browserPath } = await import('./browserPath.js')
  if (!browserPath()) installChromium()
}

function installChromium() {
  console.log('Installing Chromium …')
  const isRoot = process.getuid?.() === 0
  const apt = (...args) =>
    run(isRoot ? 'apt-get' : 'sudo', [
      ...(isRoot ? [] : ['apt-get']),
      '-o',
      'DPkg::Lock::Timeout=300',
      ...args,
    ])
  apt('update')
  apt('install', '-y', '--no-install-recommends', 'chromium-headless-shell')
}
