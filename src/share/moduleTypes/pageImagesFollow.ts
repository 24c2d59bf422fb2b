/**
 * An environment variable. It tells a run for thumbnails that the run for the page images comes next, which makes them
 * in passing from its images.
 */
export const PAGE_IMAGES_FOLLOW = 'FOLIONIX_PAGE_IMAGES_FOLLOW'
