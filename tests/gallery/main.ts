import { createApp } from 'vue'
import { i18n } from '../../src/Render/commonUtils/lang/i18n.ts'
import '../../src/Render/styles/index.ts'
import Gallery from './Gallery.vue'

createApp(Gallery).use(i18n).mount('#app')
