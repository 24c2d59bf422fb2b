import { NO_SCENE, SCENE_NAMES } from '../scenes.ts'
import { choice, colour, file, group, number, section, text, toggle } from './nodes.ts'

export const commonSettings = section(
  'CommonSettings',
  toggle('canvasRender', 'false', 'true,false'),
  toggle('flipshortcutbutton', 'Show', 'Show,Hide'),
  toggle('phoneZideShortcutButton', 'Hide', 'Hide,Show'),
  group(
    'logoSettings',
    file('appLogoIcon', '.jpg,.png,.gif,.svg'),
    text('appLogoLinkURL'),
    number('logoPadding', '0'),
    number('logoHeight', '40')
  ),
  group(
    'MainBgConfig',
    colour('bgBeginColor', '#FFFFFF'),
    colour('bgEndColor', '#FFFFFF'),
    number('bgMRotation', '90'),
    file('backGroundImgURL', '.jpg,.png'),
    choice('backgroundPosition', 'Stretch', 'Stretch,Fill,Fit,Tile'),
    number('backgroundOpacity', '100'),
    choice('backgroundScene', NO_SCENE, SCENE_NAMES.join())
  ),
  group(
    'soundConfig',
    toggle('BackgroundSoundButtonVisible', 'Show', 'Show,Hide', { defaultValue: 'Hide' }),
    toggle('ZideSound', 'Yes', 'Yes,No'),
    file('BackgroundSoundURL', '.mp3'),
    number('BackgroundSoundLoop', '-1'),
    number('bgSoundVol', '50')
  )
)
