import '@render/styles/index.ts'
import { proTitle } from '@share/tools/env.ts'
import { createApp } from 'vue'
import App from './App.vue'
import { i18n } from '@render/commonUtils/lang/i18n.ts'
import { logErrors } from '@render/commonUtils/logErrors.ts'
import { router } from '@render/commands/router.ts'
import { routes } from './start/routes.ts'
import { pinia } from '@render/store/index.ts'

document.title = proTitle()
for (const route of routes) router.addRoute(route)
createApp(App).use(logErrors).use(router).use(i18n).use(pinia).mount('#app')
