const ENTITIES: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;' }

/** A text as it stands between the tags of a page or an XML file. */
export const escapeMarkup = (text: string) => text.replace(/[&<>]/g, (character) => ENTITIES[character])

/** A text as it stands between the double quotes of an attribute. */
export const escapeAttribute = (text: string) => escapeMarkup(text).replaceAll('"', '&quot;')
