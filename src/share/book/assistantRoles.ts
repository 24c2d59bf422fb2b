const BADGE = '<circle cx="60" cy="60" r="60" fill="#e9f0fd"/>'
const EYES =
  '<circle cx="52" cy="54" r="2.6" fill="#2b2d38"/><circle cx="68" cy="54" r="2.6" fill="#2b2d38"/>' +
  '<path d="M47.5 48q4-3 8 0M64.5 48q4-3 8 0" fill="none" stroke="#5a3a2c" stroke-width="1.8" stroke-linecap="round"/>'
const MOUTH = '<ellipse class="fx-mouth" cx="60" cy="65.5" rx="5" ry="1.6" fill="#b5483f"/>'
const SKIN = '#f6d0b2'
const NECK = `<path d="M52 68h16v15q-8 8-16 0z" fill="#e9b896"/>`

const WOMAN =
  `${BADGE}<path d="M34 92C26 40 38 25 60 25s34 15 26 67z" fill="#4a2f2b"/>` +
  `<path d="M18 120q4-34 34-39h16q30 5 34 39z" fill="#2559d0"/>${NECK}` +
  '<path d="M51 80.500q9 9 18 0l3 1.500q-12 14-24 0z" fill="#fff"/>' +
  `<ellipse cx="60" cy="54" rx="19" ry="22" fill="${SKIN}"/>` +
  '<path d="M40 56c-2-19 7-29 21-29s22 10 19 29c-3-8-7-14-12-18-6 5-19 6-24 9-2 2-3 5-4 9z" fill="#5c3a34"/>'

const MAN =
  `${BADGE}<path d="M16 120q4-34 36-39h16q32 5 36 39z" fill="#2c3a55"/>${NECK}` +
  '<path d="M51 80l9 10 9-10 5 3-14 20-14-20z" fill="#fff"/><path d="M58 90h4l2.500 15-4.500 6-4.500-6z" fill="#c9443c"/>' +
  '<circle cx="40.500" cy="56" r="4" fill="#e9b896"/><circle cx="79.500" cy="56" r="4" fill="#e9b896"/>' +
  `<path d="M41 50q0-20 19-20t19 20v8q-2 19-19 19T41 58z" fill="${SKIN}"/>` +
  '<path d="M39 53c-4-19 6-29 22-29 15 0 24 9 20 29-2-3-3-7-4-11-9 1-20-1-27-5-3 5-8 8-11 16z" fill="#3a2a26"/>'

export const ROLE_VIEW_BOX = '0 0 120 120'

/** The shapes of the two characters that read books aloud, by the number that books store. */
export const roleShapes = (type: number) => (type === 1 ? MAN : WOMAN) + EYES + MOUTH
