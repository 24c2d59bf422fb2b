import { expect, it } from 'vitest'
import { mailAddress } from './email.ts'

it('fills in the macros of a mail, whatever signs they hold', () => {
  const macros = { title: 'Cats & $& dogs', link: 'https://a.b/?x=1#p=2', thumb: 'https://a.b/1.jpg' }
  const address = new URL(mailAddress('{title}', 'Look: {link}\n{thumb} {other} {link}', macros))
  expect(address.searchParams.get('subject')).toBe('Cats & $& dogs')
  expect(address.searchParams.get('body')).toBe(
    'Look: https://a.b/?x=1#p=2\nhttps://a.b/1.jpg {other} https://a.b/?x=1#p=2'
  )
})
