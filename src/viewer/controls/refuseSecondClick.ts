/** Keeps the second half of a double click from a control. iPhones count each tap as the first one. */
export function refuseSecondClick(event: MouseEvent) {
  if (event.detail < 2) return
  event.preventDefault()
  event.stopImmediatePropagation()
}
