import type { UserInfo } from '@share/moduleTypes/account.ts'
import { i18n } from '@render/commonUtils/lang/i18n.ts'
import { bookTimeFormat } from './bookTimeFormat.ts'

export const ACCOUNT_TYPE = { points: 1, period: 2 }

export enum TipType {
  VIP即将过期 = -1,
  点数不足 = -2,
  非会员上传提示 = -3,
  订阅用户 = -4
}

const DAY = 86400
const WARNING_DAYS = 5

export const hasExpiry = ({ expirationDate }: UserInfo) => Number(expirationDate) !== 0

export const isSubscriber = (account: UserInfo) => Number(account.type) > 0 && !hasExpiry(account)

/** What the account is told before an upload, if anything. */
export function tipFor(account: UserInfo): TipType | undefined {
  if (isSubscriber(account)) return TipType.订阅用户
  const [type, spot] = [Number(account.type), Number(account.spot)]
  if (type === ACCOUNT_TYPE.period) {
    const daysLeft = (Number(account.expirationDate) - Date.now() / 1000) / DAY
    return daysLeft > 0 && daysLeft < WARNING_DAYS ? TipType.VIP即将过期 : undefined
  }
  if (spot === 0) return TipType.非会员上传提示
  return type === ACCOUNT_TYPE.points && spot < 2 ? TipType.点数不足 : undefined
}

/** The account menu's line about the hosting period. */
export function checkVip(account: UserInfo) {
  if (isSubscriber(account) || Number(account.type) === ACCOUNT_TYPE.points) {
    return i18n.t('ToolBarUserInfo.OpeningVip')
  }
  if (!hasExpiry(account)) return i18n.t('ToolBarUserInfo.yearVip')
  return i18n.t('ToolBarUserInfo.date') + bookTimeFormat(account.expirationDate, 'YYYY-MM-DD')
}
