import type { PlacedItem } from '@share/book/placedItems.ts'
import { shallowReactive } from 'vue'
import { itemFile, loadPicture } from './pictures.ts'

/** The files that the page at hand shows and plays, as far as they have come. */
export class ItemFiles {
  /** Nothing while a picture is coming; "missing" when it never came. */
  private readonly found = shallowReactive(new Map<string, HTMLImageElement | 'missing' | undefined>())

  clear() {
    this.found.clear()
  }

  load(pictures: string[]) {
    for (const src of pictures.filter((src) => !this.found.has(src))) {
      this.found.set(src, undefined)
      loadPicture(itemFile(src)).then(
        (picture) => this.found.set(src, picture),
        () => this.miss(src)
      )
    }
  }

  miss(src: string) {
    this.found.set(src, 'missing')
  }

  picture = (src: string) => {
    const found = this.found.get(src)
    return found === 'missing' ? null : (found ?? null)
  }

  isMissing = ({ content }: PlacedItem) =>
    content !== undefined && 'src' in content && this.found.get(content.src) === 'missing'
}
