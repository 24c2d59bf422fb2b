import type { RouteRecordRaw } from 'vue-router'
import { refreshSystemPaths } from '@render/commonUtils/refreshSystemPaths.ts'
import { sidePanels } from '@render/views/editBook/sideMenu/sidePanels.ts'
import HomePage from '@render/views/home/HomePage.vue'

export const routes: RouteRecordRaw[] = [
  { path: '/', alias: '/home', name: 'home', component: HomePage, beforeEnter: refreshSystemPaths },
  {
    path: '/edit-book',
    name: 'edit-book',
    component: () => import('@render/views/editBook/EditBook.vue'),
    redirect: { name: sidePanels[0].name },
    children: sidePanels.map(({ name, panel }) => ({ path: name, name, component: panel }))
  }
]
