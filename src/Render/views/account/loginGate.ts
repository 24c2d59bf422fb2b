import { computed } from 'vue'
import { mountDialog } from '@render/components/frames/mountDialog.ts'
import { store } from '@render/store/index.ts'
import Login from './Login.vue'
import { logout } from './session.ts'

/** Tells whether somebody has signed in before the panel closed. */
function showLoginPanel() {
  return new Promise<boolean>((resolve) => {
    const remove = mountDialog(Login, {
      closePanel: (hasSignedIn: boolean) => {
        remove()
        resolve(hasSignedIn)
      }
    })
  })
}

const loginStatus = computed(() => store.ToolBar.hasLoggedIn)
const toLogin = async () => loginStatus.value || showLoginPanel()

export const useLoginHook = () => ({ loginStatus, toLogin })

/** After a request that the service has refused since the sign-in has ended. Many may fail so at once. */
export async function signInAgain() {
  if (!loginStatus.value) return false
  logout()
  return toLogin()
}

export async function checkLogin() {
  if (!(await toLogin())) throw new Error('Login failed')
  return true
}
