/** How a listed project file looks, besides its name. */
export interface ProjectCover {
  /** An address that shows the book's first page; empty when the file has no picture of it. */
  cover: string
  /** Milliseconds since 1970. */
  savedAt: number
}
