import { spawnSync } from 'node:child_process'

let hasOtherCharacters: boolean | undefined

/**
 * The environment for the browser and the dialogs. They get names as UTF-8, and refuse "Bücher" in any other locale,
 * also when none is set or the one that is set isn't installed.
 */
export function utf8Environment(): NodeJS.ProcessEnv {
  hasOtherCharacters ??=
    process.platform === 'linux' &&
    spawnSync('locale', ['charmap'], { encoding: 'utf8' }).stdout?.trim() !== 'UTF-8'
  return hasOtherCharacters ? { ...process.env, LC_ALL: 'C.UTF-8' } : process.env
}
