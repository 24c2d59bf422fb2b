import { proTitle } from '@share/tools/env.ts'
import { createApp } from 'vue'
import App from './App.vue'
import { i18n } from './commonUtils/lang/i18n.ts'
import { router } from './router/index.ts'
import { pinia } from './store/index.ts'
import './styles/index.ts'

document.title = proTitle()
createApp(App).use(router).use(i18n).use(pinia).mount('#app')
