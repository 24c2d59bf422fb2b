import { SecurityType } from '@share/book/PasswordClass.ts'
import { enPassword } from '@share/codec/projectPassword.ts'
import type { ProjectPasswordData } from '@share/moduleTypes/projectFile.ts'
import { store } from '@render/store/index.ts'

const scramble = (password: string) => password && enPassword(password)

/** The passwords as the project file keeps them; there is no data when the book has none. */
export function getPswData(): { hasPsw: boolean; pswData?: ProjectPasswordData } {
  const { userList, passwordInfo, needPassword } = store.SecondarySider
  if (!passwordInfo.singlePassword && !userList.length) return { hasPsw: false }
  return {
    hasPsw: true,
    pswData: {
      userList: userList.map((user) => ({ ...user, password: scramble(user.password) })),
      passwordInfo: {
        ...passwordInfo,
        singlePassword: scramble(passwordInfo.singlePassword),
        securityType: needPassword ? passwordInfo.securityType : SecurityType.public
      }
    }
  }
}
