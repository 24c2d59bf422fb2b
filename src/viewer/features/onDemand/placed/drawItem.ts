import type { PlacedContent, PlacedItem } from '@share/book/placedItems.ts'

const LINE_HEIGHT = 1.35

type Text = Extract<PlacedContent, { kind: 'text' }>
type Shape = Extract<PlacedContent, { kind: 'shape' }>

/** Draws an element in the measure of the editor's page. `picture` gives those that have come already. */
export function drawItem(
  context: CanvasRenderingContext2D,
  { style, content }: PlacedItem,
  picture: (src: string) => CanvasImageSource | null
) {
  if (!style || !content) return
  const [left, top, width, height] = [style.left, style.top, style.width, style.height].map(parseFloat)
  context.save()
  context.globalAlpha = style.opacity ?? 1
  context.translate(left + width / 2, top + height / 2)
  context.rotate(((style.rotation ?? 0) * Math.PI) / 180)
  context.translate(-width / 2, -height / 2)
  if (content.kind === 'picture') {
    const image = picture(content.src)
    if (image) context.drawImage(image, 0, 0, width, height)
  }
  if (content.kind === 'shape') drawShape(context, content, width, height)
  if (content.kind === 'text') drawText(context, content, width)
  context.restore()
}

function drawShape(context: CanvasRenderingContext2D, shape: Shape, width: number, height: number) {
  context.beginPath()
  if (shape.shape === 'ellipse')
    context.ellipse(width / 2, height / 2, width / 2, height / 2, 0, 0, 2 * Math.PI)
  else context.rect(0, 0, width, height)
  if (shape.fill) {
    context.fillStyle = shape.fill
    context.fill()
  }
  if (shape.line) {
    context.strokeStyle = shape.line
    context.lineWidth = shape.lineWidth ?? 1
    context.stroke()
  }
}

function drawText(context: CanvasRenderingContext2D, text: Text, width: number) {
  const { size, colour = '#000', font = 'sans-serif', isBold, isItalic, align = 'left' } = text
  context.font = `${isItalic ? 'italic ' : ''}${isBold ? 'bold ' : ''}${size}px ${font}`
  context.fillStyle = colour
  context.textAlign = align
  context.textBaseline = 'top'
  const x = align === 'left' ? 0 : align === 'center' ? width / 2 : width
  const lines = breakLines(text.text, width, (line) => context.measureText(line).width)
  lines.forEach((line, row) => context.fillText(line, x, row * size * LINE_HEIGHT))
}

const CJK = '\\u2e80-\\u9fff\\uac00-\\ud7af\\uff00-\\uffef'
/** Words with the blanks after them; scripts without blanks may break after each sign. */
const PIECES = new RegExp(`[${CJK}]|[^\\s${CJK}]+\\s*|\\s+`, 'g')

/** Breaks a text between words, and inside those that are longer than a line. */
export function breakLines(text: string, width: number, measure: (line: string) => number): string[] {
  return text.split('\n').flatMap((paragraph) => {
    const lines: string[] = []
    let line = ''
    // Scripts without blanks may break after each sign.
    for (const piece of paragraph.match(PIECES) ?? []) {
      if (line && measure((line + piece).trimEnd()) > width) {
        lines.push(line.trimEnd())
        line = ''
      }
      line += piece
      while (line.length > 1 && measure(line.trimEnd()) > width) {
        let end = line.length - 1
        while (end > 1 && measure(line.slice(0, end)) > width) end--
        lines.push(line.slice(0, end))
        line = line.slice(end)
      }
    }
    return [...lines, line.trimEnd()]
  })
}
