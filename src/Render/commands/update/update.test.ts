import { expect, test } from 'vitest'
import { installerFile, packageFile } from '@share/online/releases.ts'
import { getReleasedTime } from './releaseNotes.ts'
import { versionComparison } from '@share/online/versionComparison.ts'

test.each([
  ['8.3.2', '8.3.10', 1],
  ['8.3.2', '8.3.2', 0],
  ['8.4.0', '8.3.9', -1],
  ['8.3.2', '8.3', 0],
  ['8.3', '8.3.1', 0],
  ['8.3.2', 'v9-beta1', 1],
  ['8.3.2', '', 0],
  [undefined, '9', 0]
])('running %s, newest %s: %i', (running, newest, result) => {
  expect(versionComparison(running, newest)).toBe(result)
})

test.each([
  ['2024/12/31', 'December 31, 2024'],
  ['2024/05/07', 'May 07, 2024'],
  ['2024/13/1', '2024/13/1'],
  ['', '']
])('the release date "%s" reads "%s"', (sent, shown) => {
  expect(getReleasedTime(sent)).toBe(shown)
})

test.each([
  ['pro', 'Folionix_Pro_x64.zip', 'Folionix_Pro_8.4.0_x64.exe'],
  ['corpMac', 'Folionix_Corp_for_Mac.dmg', 'Folionix_Corp_for_Mac.dmg'],
  ['otherMac', 'Folionix_x64.zip', 'Folionix_8.4.0_x64.exe']
])('the edition %s gets %s', (salt, file, installer) => {
  expect([packageFile(salt), installerFile('8.4.0', salt)]).toEqual([file, installer])
})
