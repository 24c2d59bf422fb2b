import { bytesToHex } from '@noble/hashes/utils.js'
import { encodeBase64, toBytes } from './bytes.ts'
import { md5Bytes, toMD5 } from './md5.ts'
import { rc4 } from './rc4.ts'

/** Long enough for every password and short enough to compute at each key press. */
const USER_KEY_LENGTH = 128

/** Goes into `singlePasswordKey`; `singlePasswordMD5` is the password's `toMD5`. */
export const getSinglePasswordKey = (password: string, randomString: string) =>
  bytesToHex(rc4(toBytes(password), toBytes(randomString)))

/** The check value of one reader account, kept in the book's `userList` under the user's name. */
export function getUserCheckValue(userName: string, password: string, randomString: string): string {
  const digest = encodeBase64(md5Bytes(`${userName}\t${password}`))
  const keyPart = digest + password
  const key = keyPart.repeat(Math.ceil(USER_KEY_LENGTH / keyPart.length)).slice(0, USER_KEY_LENGTH)
  return digest + encodeBase64(rc4(toBytes(key), toBytes(randomString)))
}

interface SinglePasswordChecks {
  singlePasswordMD5: string
  singlePasswordKey: string
  randomString: string
}

export const isSinglePassword = (password: string, checks: SinglePasswordChecks) =>
  password !== '' &&
  toMD5(password) === checks.singlePasswordMD5.toLowerCase() &&
  getSinglePasswordKey(password, checks.randomString) === checks.singlePasswordKey.toLowerCase()

export const isReaderAccount = (
  userName: string,
  password: string,
  userList: Record<string, string>,
  randomString: string
) =>
  Object.hasOwn(userList, userName) &&
  userList[userName] === getUserCheckValue(userName, password, randomString)
