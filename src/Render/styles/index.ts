import '@fontsource-variable/inter/wght.css'
import '@share/look/tokens.css'
import './element.css'
import '@share/look/base.css'
