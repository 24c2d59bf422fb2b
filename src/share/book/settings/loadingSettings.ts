import { colour, file, number, section, text, toggle } from './nodes.ts'

export const loadingSettings = section(
  'LoadingSettings',
  text('loadingCaption'),
  number('loadingCaptionFontSize', '20'),
  colour('loadingCaptionColor', '#DDDDDD'),
  file('loadingPicture', '.jpg,.png,.gif'),
  number('loadingPictureHeight', '150'),
  colour('loadingBackground', '#323232'),
  toggle('showLoadingGif', 'Yes', 'Yes,No'),
  number('loadingDisplayTime', '0'),
  file('loadingVideo', '.mp4,.webm')
)
