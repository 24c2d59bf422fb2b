import { ACCOUNT_PAGES, PUBLIC_PAGES, TOKEN_KEY } from '@share/online/endpoints.ts'
import { shell } from '@render/commonUtils/hostServices.ts'
import { webHost } from '@render/commonUtils/onlineAddresses.ts'
import { showFailure } from '@render/components/messages/showFailure.ts'
import { plainToken } from './secrets.ts'

async function open(path: string) {
  try {
    await shell.openExternal((await webHost()) + path)
  } catch (error) {
    showFailure((error as Error).message)
  }
}

export const openPublicPage = (page: keyof typeof PUBLIC_PAGES) => open(PUBLIC_PAGES[page])

/** Opens one of the signed-in account's pages in the system's browser. */
export const openAccountPage = async (page: keyof typeof ACCOUNT_PAGES) =>
  open(`${ACCOUNT_PAGES[page]}?${TOKEN_KEY}=${await plainToken()}`)
