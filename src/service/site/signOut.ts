import type { SignedIn } from '../data/Accounts.ts'
import type { Service } from '../Service.ts'

/** Ends this sign-in alone, with the uploads that only it could end. */
export function signOut({ accounts, books }: Service, account: SignedIn) {
  books.cancelUploadsOf(account)
  accounts.endSignIn(account)
}
