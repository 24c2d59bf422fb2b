/**
 * The maker's web site: books name it as their home page and their generator.
 * The one place to change when a site moves.
 */
export const MAKER_SITE = 'https://www.folionix.example'
export const HELP_SITE = 'https://help.folionix.example'
/** Where users of the online service manage their account and their books. */
export const ACCOUNT_SITE = 'https://account.folionix.example'
export const SUPPORT_ADDRESS = 'support@folionix.example'
