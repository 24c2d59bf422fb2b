import '@fontsource-variable/inter/wght.css'
import './tokens.css'
import './element.css'
import './base.css'
