/** One part of a book's look that a saved template can carry. */
export interface TemplatePart {
  key: string
  name: string
  checked: boolean
}

/** A template that the user saved. */
export interface MyTemplateEntry {
  templateName: string
  /** The template's folder among the saved templates. */
  folderName: string
  /** The folder name under which it was first saved; kept through export and import. */
  templateKey: string
  configList: TemplatePart[]
  dataJsonPath: string
  extfileDir: string
  /** The cover picture; empty when there is none. */
  converImg: string
  /** The template's settings as last read. */
  config?: Record<string, unknown>
}
