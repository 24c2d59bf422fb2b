/** Links and players overlap as their author has laid them, whichever of them comes first. */
export function layInOrder(layer: HTMLElement, made: HTMLElement, order: number) {
  made.dataset.order = String(order)
  const isAbove = (other: Element) => Number((other as HTMLElement).dataset.order) > order
  layer.insertBefore(made, [...layer.children].find(isAbove) ?? null)
}
