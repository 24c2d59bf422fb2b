import { existsSync } from 'node:fs'
import { readFile } from 'node:fs/promises'
import { dePassword } from '@share/codec/projectPassword.ts'
import type { ProjectPasswordData } from '@share/moduleTypes/projectFile.ts'

/** The passwords of a project in plain; nothing when it has none. */
export async function readBookPsw(jsonPath: string): Promise<ProjectPasswordData | undefined> {
  if (!existsSync(jsonPath)) return undefined
  const { userList, passwordInfo }: ProjectPasswordData = JSON.parse(await readFile(jsonPath, 'utf8'))
  const plain = (password: string) => (password ? dePassword(password) : '')
  return {
    userList: userList.map((user) => ({ ...user, password: plain(user.password) })),
    passwordInfo: { ...passwordInfo, singlePassword: plain(passwordInfo.singlePassword) }
  }
}
