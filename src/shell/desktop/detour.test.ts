import { expect, test, vi } from 'vitest'
import { detourTo } from './detour.ts'

test('a detour leads our own user to the address once, and nobody else', async () => {
  const way = await detourTo('https://books.example/account?token=secret')
  const go = () => fetch(way, { redirect: 'manual' })
  const ourselves = process.getuid!()
  const user = vi.spyOn(process, 'getuid').mockReturnValue(ourselves + 1)
  expect((await go()).status).toBe(404)
  user.mockRestore()
  expect((await go()).headers.get('location')).toBe('https://books.example/account?token=secret')
  await expect(go()).rejects.toThrow()
})
