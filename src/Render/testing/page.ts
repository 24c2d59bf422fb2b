/** The button with this label; the one of the dialog on top when several have it. */
export const buttonNamed = (label: string) =>
  [...document.querySelectorAll('button')].findLast((button) => button.textContent?.trim() === label)!
