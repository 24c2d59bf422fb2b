let focused: Element | null = null
document.addEventListener('pointerdown', () => (focused = document.activeElement), true)

/**
 * Whether a click has brought the focus to its button, where the space bar would press it again. Screen readers click, too,
 * but give it the focus first, and go on from there.
 */
export const hasTakenFocus = ({ pointerType, currentTarget }: PointerEvent) =>
  Boolean(pointerType) && currentTarget !== focused
