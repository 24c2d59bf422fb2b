import type { InjectionKey } from 'vue'

/** Closes the popup in which a component stands. */
export const OnClose: InjectionKey<() => void> = Symbol('OnClose')
