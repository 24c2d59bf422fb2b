// @vitest-environment happy-dom
import { FinalConfigClass } from '@share/book/FinalConfigClass.ts'
import { PasswordClass, SecurityType } from '@share/book/PasswordClass.ts'
import { expect, test } from 'vitest'
import '@render/testing/host.ts'
import { store } from '@render/store/index.ts'
import { buildPswConfig } from './buildPswConfig.ts'

const { SecondarySider } = store

function load(securityType: SecurityType, userName: string) {
  SecondarySider.SAVE_ENABLE_PASSWORD({
    passwordInfo: { ...new PasswordClass(), securityType, singlePassword: 'abc' },
    userList: [{ userName, password: 'secret', isChecked: false }]
  })
}

test.each([
  { mode: SecurityType.userList, isProtected: true, readers: ['bob'], hasDigest: false },
  { mode: SecurityType.singlePassword, isProtected: true, readers: [], hasDigest: true },
  { mode: SecurityType.userList, isProtected: false, readers: [], hasDigest: false },
  { mode: SecurityType.singlePassword, isProtected: false, readers: [], hasDigest: false }
])(
  'a book carries the check values of its own protection only: mode $mode, protected $isProtected',
  ({ mode, isProtected, readers, hasDigest }) => {
    load(SecurityType.userList, 'reader of the book before')
    buildPswConfig()

    load(mode, 'bob')
    SecondarySider.needPassword = isProtected
    buildPswConfig()
    const { userList, bookConfig } = new FinalConfigClass(store, true)
    expect(Object.keys(userList!)).toEqual(readers)
    expect(Boolean(bookConfig.singlePasswordMD5 || bookConfig.singlePasswordKey)).toBe(hasDigest)
  }
)
