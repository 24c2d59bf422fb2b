import type { RouteRecordRaw } from 'vue-router'
import { refreshSystemPaths } from '../commonUtils/refreshSystemPaths'
import HomePage from '../views/home/HomePage.vue'

export const routes: RouteRecordRaw[] = [
  { path: '/', alias: '/home', name: 'home', component: HomePage, beforeEnter: refreshSystemPaths },
  { path: '/edit-book', name: 'edit-book', component: () => import('../views/editBook/EditBook.vue') }
]
