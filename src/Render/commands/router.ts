import { createRouter, createWebHashHistory } from 'vue-router'

// A window that was loaded again holds no book, so it starts at home.
history.replaceState(null, '', '#/')

/** Gets its screens at the start. */
export const router = createRouter({ history: createWebHashHistory(), routes: [] })

/** Switches between the home page and the workspace, which always opens on its design panel. */
export const toggleHomePage = (toHome: boolean) => router.push(toHome ? '/home' : '/edit-book')
