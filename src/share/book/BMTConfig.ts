export interface BookmarkTab {
  caption: string
  /** Background colour of the tab. */
  color: string
  pageIndex: number
  fontColor: string
}

/** The bookmark tabs at the edge of a book. */
export class BMTConfig {
  tabs: BookmarkTab[] = []
  hasTexture = false
  /** On the left or right edge; only for books that flip left and right. */
  onSideEdge = true
}
