import type { RouteRecordRaw } from 'vue-router'
import { refreshSystemPaths } from '../commonUtils/refreshSystemPaths.ts'
import { sidePanels } from '../views/editBook/sideMenu/sidePanels.ts'
import HomePage from '../views/home/HomePage.vue'

export const routes: RouteRecordRaw[] = [
  { path: '/', alias: '/home', name: 'home', component: HomePage, beforeEnter: refreshSystemPaths },
  {
    path: '/edit-book',
    name: 'edit-book',
    component: () => import('../views/editBook/EditBook.vue'),
    redirect: sidePanels[0] && { name: sidePanels[0].name },
    children: sidePanels.map(({ name, panel }) => ({ path: name, name, component: panel }))
  }
]
