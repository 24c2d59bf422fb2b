import { createRouter, createWebHashHistory } from 'vue-router'
import { routes } from './routes'

export const router = createRouter({ history: createWebHashHistory(), routes })

/** Switches between the home page and the workspace, which always opens on its design panel. */
export const toggleHomePage = (toHome: boolean) => router.push(toHome ? '/home' : '/edit-book')
