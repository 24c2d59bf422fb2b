let focused: Element | null = null
document.addEventListener('pointerdown', () => (focused = document.activeElement), true)

/**
 * Keys and screen readers only click, without a pointer. In Firefox, the latter's click has a detail, too, but no kind of
 * pointer. Older browsers tell that of no click.
 */
export const isByPointer = ({ detail, pointerType }: PointerEvent) => detail > 0 && pointerType !== ''

/**
 * Whether a click has brought the focus to its button, where the space bar would press it again. Screen readers may use a
 * pointer of their own, but give the button the focus first, and go on from there.
 */
export const hasTakenFocus = (click: PointerEvent) => isByPointer(click) && click.currentTarget !== focused
