import { UserInfo, type SignInRequest, type UserLoginConfig } from '@share/moduleTypes/account.ts'
import { SettingsStoreTypes } from '@share/settings/settingsStoreTypes.ts'
import { hostChannels } from '@render/commonUtils/hostServices.ts'
import { getStoreData, setStoreData } from '@render/commonUtils/storeData.ts'
import { store } from '@render/store/index.ts'
import { decode, encode } from './secrets.ts'

export const storedLogin = () => getStoreData<UserLoginConfig>(SettingsStoreTypes.USER_CONFIG)

/** Gives the reply's status: 1 signed in, else one of `ERROR_SIGN_IN_STATUS`. */
export async function signIn(account: SignInRequest, autoLogin: boolean) {
  const { status, data } = await hostChannels.request('SIGN_IN', account)
  if (status !== 1) return status
  const [uAccount, token, password] = await Promise.all([account.name, data.token, account.psw].map(encode))
  const config: UserLoginConfig = { uAccount, autoLogin, token, password }
  setStoreData(SettingsStoreTypes.USER_CONFIG, config)
  store.ToolBar.SAVE_USER_INFO(new UserInfo({ ...data, token }))
  return status
}

/** Signs in at the start, if the user has asked for that and has not signed out since. */
export async function getuserInfo() {
  const stored = await storedLogin()
  if (!stored?.token || stored.autoLogin !== true) return
  const [name, psw] = await Promise.all([stored.uAccount, stored.password].map((text) => decode(text)))
  if ((await signIn({ name, psw }, true)) !== 1) logout()
}

export function logout() {
  setStoreData(`${SettingsStoreTypes.USER_CONFIG}.token`, '')
  store.ToolBar.SAVE_USER_INFO(new UserInfo())
}
