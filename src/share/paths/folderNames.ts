/** Names of the folders that both sides build paths from. */
export const FILES_DIR_NAME = 'files'
export const EXTFILE_DIR_NAME = 'extfile'
export const ASSISTANT_DIR_NAME = 'assistant'
export const FEEDBACK_DIR_NAME = 'error'
export const BATCH_DIR_NAME = 'batchDir'
export const PROJECT_DIR_NAME = 'project'
export const EDITOR_DIR_NAME = 'editor'
export const LARGE_IMG_DIR_NAME = 'page'
export const THUMB_IMG_DIR_NAME = 'thumb'

export const RELATIVE_ASSISTANT_DIR = `${FILES_DIR_NAME}/${ASSISTANT_DIR_NAME}`
export const RELATIVE_FILES_EXTFILE_DIR = `${FILES_DIR_NAME}/${EXTFILE_DIR_NAME}`
export const RELATIVE_EDITOR_DIR = `${FILES_DIR_NAME}/${EDITOR_DIR_NAME}`
