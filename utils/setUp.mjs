/** Makes sure that everything is there which the program needs on this machine. Runs on the system's own Node.js. */
import { spawnSync } from 'node:child_process'
import { accessSync, constants, existsSync, readFileSync, rmSync } from 'node:fs'
import path from 'node:path'
import { fileURLToPath } from 'node:url'
import { BROWSERS } from '../src/shell/browsers.mjs'

export const ROOT = fileURLToPath(new URL('..', import.meta.url))

/** Our own Node.js, whatever the system has. */
export const NODE = path.join(ROOT, 'node_modules/.bin/node')

export const hasDisplay =
  process.platform !== 'linux' || Boolean(process.env.DISPLAY || process.env.WAYLAND_DISPLAY)

/** Any one of the commands will do; the package brings the first. */
const DESKTOP = [
  { commands: BROWSERS, package: 'chromium' },
  { commands: ['zenity'], package: 'zenity' },
  { commands: ['xdg-open'], package: 'xdg-utils' },
  { commands: ['gdbus'], package: 'libglib2.0-bin' }
]

const VIRTUAL_DISPLAY = [
  { commands: ['Xvfb'], package: 'xvfb' },
  { commands: ['openbox'], package: 'openbox' }
]

/**
 * Comes along, but isn't asked for: the sandbox that Chromium needs on systems that keep users from making their own,
 * fonts for the languages' own names and for PDFs that don't carry theirs, and Ghostscript for two of the engines that
 * convert PDFs.
 */
const RECOMMENDED = ['chromium-sandbox', 'fonts-noto-core', 'fonts-noto-cjk', 'ghostscript']

/** @param {{ virtualDisplay: boolean }} needs */
export function setUp({ virtualDisplay }) {
  installPackages()
  if (process.platform === 'linux')
    installPrograms(virtualDisplay ? [...DESKTOP, ...VIRTUAL_DISPLAY] : DESKTOP)
}

export function build(edition = 'base') {
  const ensure = path.join(ROOT, 'utils/build/ensure.ts')
  if (spawnSync(NODE, [ensure, edition], { stdio: 'inherit' }).status !== 0) process.exit(1)
}

function installPackages() {
  if (packagesAreCurrent()) return
  console.log('Installing packages. This can take some minutes ...')
  // Older versions of npm would write the list of packages anew.
  const install = ['npm', 'install', '--no-save', '--no-progress', '--loglevel=error']
  let result = start(install)
  // What an installation leaves that was broken off stands in the way of the next.
  if (result.stderr?.includes('ENOTEMPTY')) {
    rmSync(path.join(ROOT, 'node_modules'), { recursive: true, force: true })
    result = start(install)
  }
  endOnFailure(install, result)
  // It has left out what the system's Node.js is too old for. Now it runs on ours.
  endOnFailure(install, start(install))
}

/** npm leaves a list of what it has installed. Packages for other systems are not in it. */
function packagesAreCurrent() {
  const installedList = path.join(ROOT, 'node_modules/.package-lock.json')
  if (!existsSync(installedList)) return false
  const { packages: installed } = JSON.parse(readFileSync(installedList, 'utf8'))
  const { packages: wanted } = JSON.parse(readFileSync(path.join(ROOT, 'package-lock.json'), 'utf8'))
  return Object.entries(wanted).every(
    ([place, { version, optional }]) =>
      !place || (installed[place] ? installed[place].version === version : optional)
  )
}

function installPrograms(programs) {
  const missing = programs
    .filter(({ commands }) => !commands.some(isOnPath))
    .map((program) => program.package)
  if (!missing.length) return
  const install = ['apt-get', 'install', '--yes', '--no-install-recommends', ...missing, ...RECOMMENDED]
  const isRoot = process.getuid() === 0
  if (!isOnPath('apt-get') || !(isRoot || spawnSync('sudo', ['-n', 'true']).status === 0)) {
    console.error(`Some programs are missing. Please install them:\n  sudo ${install.join(' ')}`)
    process.exit(1)
  }
  console.log(`Installing ${[...missing, ...RECOMMENDED].join(', ')} ...`)
  for (const task of [['apt-get', 'update'], install]) {
    const command = isRoot ? task : ['sudo', ...task]
    endOnFailure(command, start(command))
  }
}

const start = ([program, ...args]) =>
  spawnSync(program, args, {
    cwd: ROOT,
    encoding: 'utf8',
    env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' }
  })

/** What a command has said is shown only when it has failed. */
function endOnFailure(command, { status, stdout, stderr, error }) {
  if (status === 0) return
  console.error(error?.message ?? stdout + stderr)
  console.error(`"${command.join(' ')}" has failed.`)
  process.exit(1)
}

function isOnPath(command) {
  return process.env.PATH.split(path.delimiter).some((folder) => {
    try {
      accessSync(path.join(folder, command), constants.X_OK)
      return true
    } catch {
      return false
    }
  })
}
