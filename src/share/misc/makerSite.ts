/**
 * The maker's web site: books name it as their home page and their generator.
 * The one place to change when the site moves.
 */
export const MAKER_SITE = 'https://www.folionix.example'
