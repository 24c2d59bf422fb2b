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
}
