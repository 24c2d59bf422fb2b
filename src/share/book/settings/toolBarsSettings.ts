import {
  aboutForm,
  buttonOrder,
  choice,
  colour,
  file,
  form,
  group,
  number,
  section,
  text,
  toggle
} from './nodes.ts'
import { buttonsSortXMLValueLabel, phoneButtons } from './toolbarButtons.ts'

const YES_NO_IN_CHINESE = { valueLableSource: '是,否' }

export const toolBarsSettings = section(
  'ToolBarsSettings',
  toggle('ToolBarVisible', 'Yes', 'Yes,No'),
  group(
    'TitleBar',
    colour('toolbarColor', '#444444'),
    colour('iconColor', '#CCCCCC'),
    colour('pageNumColor', '#333333'),
    colour('iconFontColor', '#FFFFFF'),
    colour('formFontColor', '#FFFFFF'),
    colour('formBackgroundColor', '#27181A'),
    number('formBackgroundOpacity', '1'),
    number('ToolBarAlpha', '1')
  ),
  group('HomeButton', toggle('HomeButtonVisible', 'Hide', 'Show,Hide'), text('HomeURL', '%1%')),
  group(
    'contactAboutConfig',
    toggle('aboutButtonVisible', 'Hide', 'Show,Hide'),
    aboutForm('aboutContactInfoTxt')
  ),
  group('BackwardForwardButton', choice('enablePageBack', 'Hide', 'Show,Hide')),
  group(
    'ShareButton',
    toggle('ShareButtonVisible', 'Show', 'Show,Hide'),
    toggle('addCurrentPage', 'No', 'Yes,No')
  ),
  group(
    'ThumbnailsButton',
    toggle('ThumbnailsButtonVisible', 'Show', 'Show,Hide'),
    choice('ThumbnailSize', 'small', 'small,normal,large')
  ),
  group('BookMarkButton', toggle('BookMarkButtonVisible', 'Hide', 'Show,Hide')),
  group(
    'TableOfContentButton',
    toggle('TableOfContentButtonVisible', 'Show', 'Show,Hide'),
    toggle('isTabelOfContentSearchBarVisible', 'Show', 'Show,Hide'),
    toggle('isHideTabelOfContentNodes', 'yes', 'yes,no')
  ),
  group(
    'SearchButton',
    toggle('SearchButtonVisible', 'Show', 'Show,Hide'),
    number('leastSearchChar', '2'),
    colour('searchKeywordFontColor', '#FFB000'),
    colour('searchHightlightColor', '#FDC606')
  ),
  group(
    'SelectTextButton',
    toggle('SelectTextButtonVisible', 'Hide', 'Show,Hide'),
    file('SelectTextButtonIcon', '.jpg,.png')
  ),
  group(
    'ButtonsBar',
    toggle('WeChatShareButtonVisible', 'Hide', 'Show,Hide'),
    file('WeChatShareButtonIcon', '.jpg,.png'),
    toggle('OnlyOpenInWechat', 'false', 'true,false', YES_NO_IN_CHINESE),
    toggle('NoWechatSharing', 'Hide', 'Show,Hide', YES_NO_IN_CHINESE)
  ),
  group('printConfig', toggle('PrintButtonVisible', 'Hide', 'Show,Hide')),
  group(
    'autoPlayConfig',
    toggle('AutoPlayButtonVisible', 'Show', 'Show,Hide'),
    toggle('autoPlayAutoStart', 'No', 'Yes,No'),
    number('autoPlayDuration', '3'),
    number('autoPlayLoopCount', '1')
  ),
  group(
    'DownloadConfig',
    toggle('DownloadButtonVisible', 'Hide', 'Show,Hide'),
    text('DownloadURL'),
    form('downloadConfig')
  ),
  group(
    'PhoneConfig',
    choice('PhoneButtonVisible', 'Hide', 'Show,Hide'),
    file('PhoneButtonIcon', '.jpg,.png'),
    form('PhoneNumbers')
  ),
  group(
    'ZoomConfig',
    toggle('ZoomButtonVisible', 'Show', 'Show,Hide'),
    toggle('SupportOperatePageZoom', 'Yes', 'Yes,No'),
    number('middleZoomWidth', '0'),
    toggle('mouseWheelZide', 'yes', 'Yes,No'),
    choice('ZoomMapVisible', 'Hide', 'Show,Hide')
  ),
  group(
    'shareWithEmailButtonConfig',
    toggle('EmailButtonVisible', 'Hide', 'Show,Hide'),
    text('btnShareWithEmailSubject'),
    text('btnShareWithEmailBody', '{link}')
  ),
  group(
    'MoreButtonsAboutToolbar',
    choice('MagnifierButtonVisible', 'Hide', 'Show,Hide'),
    toggle('FullscreenButtonVisible', 'Show', 'Show,Hide'),
    toggle('AnnotationButtonVisible', 'Hide', 'Show,Hide'),
    toggle('showGotoButtonsAtFirst', 'No', 'Yes,No'),
    buttonOrder('buttonsSortXML', phoneButtons, buttonsSortXMLValueLabel)
  )
)
