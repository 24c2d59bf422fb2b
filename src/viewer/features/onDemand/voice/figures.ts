import { ROLE_VIEW_BOX, roleShapes } from '@share/book/assistantRoles.ts'
import { drawing } from '@viewer/dom.ts'

export function figure(type: number): SVGElement {
  const made = drawing(ROLE_VIEW_BOX, roleShapes(type))
  made.setAttribute('aria-hidden', 'true')
  return made
}
