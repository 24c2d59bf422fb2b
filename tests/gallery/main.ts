import { createApp } from 'vue'
import { i18n } from '@render/commonUtils/lang/i18n.ts'
import '@render/styles/index.ts'
import Gallery from './Gallery.vue'

createApp(Gallery).use(i18n).mount('#app')
