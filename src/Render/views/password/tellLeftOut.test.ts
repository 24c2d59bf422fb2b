// @vitest-environment happy-dom
import '@render/testing/host.ts'
import { expect, test } from 'vitest'
import { tellOfReaders } from './tellLeftOut.ts'

test('a list of readers names those whose passwords are not taken as they stand', async () => {
  const ann = { userName: 'Ann', password: 'sésame' }
  expect(tellOfReaders([ann])).toBe(false)
  const others = [
    { userName: 'أحمد', password: 'سر123' },
    { userName: 'منى', password: 'ليلى' }
  ]
  expect(tellOfReaders([ann, ...others])).toBe(true)
  await expect
    .poll(() => document.querySelector('.ui-message')?.textContent)
    .toMatch(/characters were left out\.\nأحمد, منى$/)
})
