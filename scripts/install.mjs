// Installs what is missing before `npm start`, `npm test`, `npm run build` and `npm run bench`. Uses Node alone.
import { execFileSync } from 'node:child_process'
import { readFileSync } from 'node:fs'

const run = (command, args) => execFileSync(command, args, { stdio: 'inherit' })

const packagesOf = (lockfile) => JSON.parse(readFileSync(lockfile, 'utf8')).packages

/** Compares with npm's own record of what it has installed. Optional packages may be for other systems. */
function isInstalled() {
  try {
    const installed = packagesOf('node_modules/.package-lock.json')
    return Object.entries(packagesOf('package-lock.json')).every(
      ([path, { version, optional }]) => !path || optional || installed[path]?.version === version,
    )
  } catch {
    return false
  }
}

if (!isInstalled()) {
  console.log('Installing packages …')
  // With NODE_ENV=production, npm leaves out what builds the app.
  const options = ['--include=dev', '--loglevel=error']
  try {
    run('npm', ['ci', ...options])
  } catch {
    run('npm', ['install', ...options])
  }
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
