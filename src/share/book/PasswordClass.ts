export enum SecurityType {
  public = 1,
  singlePassword = 2,
  userList = 3
}

/** How a book is protected. Only check values enter a book, never a plain password. */
export class PasswordClass {
  securityType: SecurityType = SecurityType.public
  /** The first protected page; 0 protects every page. */
  excludeFrontPages = 3
  singlePasswordKey = ''
  singlePasswordMD5 = ''
  singlePassword = ''
  passwardPrompt = ''
  /** Keys the encoding of protected pages; new each time the password data is built. */
  randomString = ''
  isProtectAll = true
}
