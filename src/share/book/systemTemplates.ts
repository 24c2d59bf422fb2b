/** The viewer templates that every edition offers, in the order in which they are shown. */
export const BASE_TEMPLATES = [
  ...['Metro', 'Active', 'Brief', 'Classical', 'Clear', 'Facile', 'Float', 'Fresh', 'Gorgeous', 'Handy'],
  ...['Lively', 'Minimalist', 'Neat', 'Popular', 'Pure', 'Simple', 'Specific']
]

/** What the larger editions offer. Every edition ships them all: a book whose template is missing can't be opened. */
export const ALL_TEMPLATES = [...BASE_TEMPLATES, 'Assort', 'Shrink', 'Primo', 'Novelty', 'Envato', 'Courts']
