/** The account of the online service. `uName` is empty when nobody is signed in. */
export class UserInfo {
  id = 0
  uName = ''
  uLink = ''
  uType = 0
  registrationDate = ''
  /** End of the paid hosting period; "0" or empty when there is none. */
  expirationDate = ''
  code = ''
  /** The account's points. */
  spot = 0
  bookcase = 0
  app = ''
  paypalaccount = ''
  displayname = ''
  companyname = ''
  companylogo = ''
  companydescription = ''
  companywebsite = ''
  tel = ''
  adds = ''
  subjectEmail = ''
  bodyEmail = ''
  isRelay = 0
  invoiceTo: unknown = null
  isEffective = 0
  email = ''
  url = ''
  status = 0
  /** 0 none, 1 points account, 2 paid hosting period. */
  type = 0
  bookCount = 0
  space = 0
  bookcaseUrl = ''
  bookcaseType = 0
  /** In its protected form wherever a window holds it. */
  token = ''
  lastPayTime = 0
  accountLogo = ''

  /** Fields that the service sends beyond these are kept too. */
  constructor(account: Partial<UserInfo> = {}) {
    Object.assign(this, account)
    if (this.expirationDate) this.expirationDate = String(this.expirationDate)
  }
}

export interface SignInRequest {
  name: string
  psw: string
}

/** The stored account. Its texts are in their protected form. */
export interface UserLoginConfig {
  uAccount: string
  autoLogin: boolean
  /** Empty after signing out. */
  token: string
  password: string
}

export const ERROR_SIGN_IN_MSG = {
  用户名或密码错误: 'SIGN IN: PSW ERROR',
  尝试次数过多: 'SIGN IN: TOO MANY TRIES',
  登录接口返回失败: 'SIGN IN: FAIL TO SIGN IN',
  登录请求失败: 'SIGN IN: NETWORK ERROR, FAIL TO SIGN IN',
  无网络访问: 'SIGN IN: NETWORK DISCONNECTION'
}

export const ERROR_SIGN_IN_STATUS = {
  用户名或密码错误: 0,
  登录接口返回失败: -1,
  登录请求失败: -2,
  无网络访问: -2,
  尝试次数过多: -3
}
