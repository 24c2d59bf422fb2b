import { defineStore } from 'pinia'
import { setters } from './setters.ts'

/** The panel chosen in the workspace's left menu. */
const primarySiderState = () => ({ activeType: 'design' })

export const usePrimarySider = defineStore('PrimarySider', {
  state: primarySiderState,
  actions: setters<ReturnType<typeof primarySiderState>>()({ SET_PRIMARY_SIDER_ACTIVE_TYPE: 'activeType' })
})
