// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import '@render/testing/host.ts'
import { showMessage } from './showMessage.ts'

const shown = () =>
  [...document.querySelectorAll<HTMLElement>('.ui-message')]
    .filter((toast) => toast.style.display !== 'none')
    .map((toast) => toast.textContent)

test('a toast takes the place of the last one', async () => {
  for (const message of ['first', 'second']) {
    showMessage({ message, duration: 0 })
    await expect.poll(shown).toEqual([message])
  }
})
