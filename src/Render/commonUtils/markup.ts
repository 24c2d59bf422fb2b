import { h, type VNode } from 'vue'

const TAGS = new Set(['a', 'b', 'br', 'div', 'em', 'i', 'li', 'p', 'span', 'strong', 'u', 'ul'])

/**
 * Shows a text that carries markup: emphasis, breaks, and elements that the panel finds by id or class.
 * Anything else in it, such as pictures and scripts, shows as its text.
 */
export function renderMarkup(text: string): (VNode | string)[] {
  const { body } = new DOMParser().parseFromString(text, 'text/html')
  return renderNodes(body)
}

function renderNodes(parent: Node): (VNode | string)[] {
  return [...parent.childNodes].flatMap((node) => {
    if (!(node instanceof Element)) return node.nodeType === Node.TEXT_NODE ? [node.textContent ?? ''] : []
    const tag = node.localName
    if (!TAGS.has(tag)) return renderNodes(node)
    return [h(tag, { id: node.id || undefined, class: node.className || undefined }, renderNodes(node))]
  })
}
