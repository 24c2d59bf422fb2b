import {
  apart,
  BLACK,
  contrast,
  fainter,
  isDark,
  over,
  READABLE,
  translucent,
  WHITE
} from '../book/colours.ts'
import type { Settings } from '../book/Settings.ts'
import { templateLayout } from '../skins/Skin.ts'

const NIGHT = '#16181d'
const INK = '#1b2230'
const LIGHT = '#eeeeee'
/** What a new book starts with. No theme changes it, so it has to suit every panel. */
const KEYWORD = '#ffb000'

export const PALETTE_KEYS = [
  'bgBeginColor',
  'bgEndColor',
  'backGroundImgURL',
  'toolbarColor',
  'ToolBarAlpha',
  'iconColor',
  'iconFontColor',
  'pageNumColor',
  'formBackgroundColor',
  'formBackgroundOpacity',
  'formFontColor',
  'thumbnailColor',
  'thumbnailAlpha',
  'searchKeywordFontColor',
  'searchHightlightColor',
  'zideShortcutButtonColor',
  'zideShortcutButtonHoverColor',
  'zideShortcutButtonBackgroundColor',
  'zideShortcutButtonHoverBackgroundColor'
]

interface Surface {
  /** As it is painted, with its opacity. */
  paint: string
  /** What it may look like with the stage shining through; the first is the likeliest. */
  grounds: string[]
}

const opaque = (colour: string): Surface => ({ paint: colour, grounds: [colour] })

/**
 * The colours of every surface, by the class that its elements carry. What the author has chosen stays as it is;
 * every other colour is derived from what it lies on or under, so that it can be read.
 */
export function palette(settings: Settings) {
  const colour = (key: string, unset: string) => settings.colour(key).toLowerCase() || unset
  const begin = colour('bgBeginColor', '#505050')
  // A picture can be of any colour.
  const behind = settings.text('backGroundImgURL').trim()
    ? [begin, BLACK, WHITE]
    : [begin, colour('bgEndColor', begin)]
  const onStage = (own: string, opacity: number): Surface => ({
    paint: translucent(own, opacity),
    grounds: behind.map((ground) => over(own, ground, opacity))
  })

  const bar = onStage(colour('toolbarColor', '#333333'), settings.number('ToolBarAlpha', 0.8))
  const form = onStage(colour('formBackgroundColor', '#3963a5'), settings.number('formBackgroundOpacity', 1))
  const thumbnails = onStage(colour('thumbnailColor', '#333333'), settings.number('thumbnailAlpha', 70) / 100)
  const icon = colour('iconColor', LIGHT)
  const tip = colour('iconFontColor', LIGHT)
  const number = colour('pageNumColor', LIGHT)
  const formText = colour('formFontColor', LIGHT)
  const keyword = colour('searchKeywordFontColor', KEYWORD)

  return {
    'fx-on-stage': {
      ...tokens({ paint: translucent(NIGHT, 0.94), grounds: [NIGHT] }, LIGHT),
      // For what a template draws outside its bars.
      bar: bar.paint,
      'bar-text': icon,
      pattern: isDark(begin) ? WHITE : INK,
      highlight: colour('searchHightlightColor', '#fdc606'),
      ...arrows(settings, apart(bar.grounds[0], icon), icon)
    },
    'fx-on-bar': {
      ...tokens(bar, icon),
      number,
      'number-field': apart(over(WHITE, bar.grounds[0], isDark(number) ? 0.86 : 0.14), number),
      // The number's colour was chosen for a field.
      'bare-number': contrast(number, ...bar.grounds) >= READABLE ? number : icon
    },
    'fx-on-menu': tokens(opaque(apart(bar.grounds[0], icon)), icon),
    'fx-on-tip': tokens(opaque(apart(isDark(tip) ? WHITE : NIGHT, tip)), tip),
    'fx-on-form': {
      ...tokens(form, formText),
      keyword: keyword === KEYWORD ? apart(KEYWORD, ...form.grounds) : keyword
    },
    // The text's colour was chosen for the other panels.
    'fx-on-thumbnails': tokens(thumbnails, apart(formText, ...thumbnails.grounds)),
    'fx-on-paper': tokens(opaque(WHITE), INK)
  }
}

function tokens({ paint, grounds }: Surface, text: string) {
  const [solid] = grounds
  const dark = isDark(...grounds)
  return {
    surface: paint,
    solid,
    text,
    scheme: dark ? 'dark' : 'light',
    faint: fainter(text, ...grounds),
    hover: translucent(text, 0.11),
    line: translucent(text, 0.24),
    // Away from the text, so that what is typed loses no contrast.
    field: isDark(text) ? translucent(WHITE, 0.6) : translucent(BLACK, 0.2),
    focus: apart(dark ? '#8fb2ff' : '#2559d0', ...grounds),
    problem: apart(dark ? '#ffb4ad' : '#c93a32', ...grounds),
    primary: text,
    'primary-text': apart(solid, text)
  }
}

/** The buttons beside the book: of a sign and its disc, the author may have chosen both, one or none. */
function arrows(settings: Settings, bar: string, icon: string) {
  const form = templateLayout(settings).arrows
  const pair = (sign: string, disc: string, isHovered: boolean) => {
    if (!sign && !disc && form !== 'shade') {
      const [ink, ground] = form === 'bar' ? [icon, bar] : [bar, icon]
      return [ink, isHovered ? over(ink, ground, 0.14) : ground]
    }
    return [
      sign || (disc ? apart(WHITE, disc) : WHITE),
      disc || translucent(sign && isDark(sign) ? WHITE : '#1e2025', isHovered ? 0.9 : 0.62)
    ]
  }
  const sign = settings.colour('zideShortcutButtonColor')
  const [arrow, field] = pair(sign, settings.colour('zideShortcutButtonBackgroundColor'), false)
  const [hover, fieldHover] = pair(
    settings.colour('zideShortcutButtonHoverColor') || sign,
    settings.colour('zideShortcutButtonHoverBackgroundColor'),
    true
  )
  return { arrow, 'arrow-field': field, 'arrow-hover': hover, 'arrow-field-hover': fieldHover }
}
