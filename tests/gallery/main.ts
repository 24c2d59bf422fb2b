import { createApp } from 'vue'
import { i18n } from '../../src/Render/commonUtils/lang/i18n'
import '../../src/Render/styles'
import Gallery from './Gallery.vue'

createApp(Gallery).use(i18n).mount('#app')
