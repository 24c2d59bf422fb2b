import { proTitle } from '@share/tools/env'
import { createApp } from 'vue'
import App from './App.vue'
import { i18n } from './commonUtils/lang/i18n'
import { router } from './router'
import { pinia } from './store'
import './styles'

document.title = proTitle()
createApp(App).use(router).use(i18n).use(pinia).mount('#app')
