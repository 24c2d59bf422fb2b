/** The reply to a request for a diagnostic archive. */
export interface BuiltArchive {
  zipPath: string
}

export const FEEDBACK_ARCHIVE = 'error.zip'

/** The text parts of a feedback post, which follow its archive "files". */
export interface FeedbackMessage {
  /** The subject line. */
  satisfaction: string
  content: string
  userEmail: string
}

/** The reply's `status` when the message has arrived: a text, unlike that of the service's other replies. */
export const FEEDBACK_RECEIVED = '1'
