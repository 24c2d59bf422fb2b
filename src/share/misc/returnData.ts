/** The record that answers almost every request: status 1 is success, anything else a failure. */
export class ReturnData<T = unknown> {
  data: T
  status = 1
  msg = ''
  /** What lay behind a failure's fixed message, for the user: the full disk, the missing permission. */
  declare reason?: string

  constructor(data: T, status?: unknown, msg?: unknown) {
    this.data = data
    if (typeof status === 'number') this.status = status
    if (typeof msg === 'string') this.msg = msg
  }
}

/** Stands in for any reply: nobody reads the data of a failure. */
export class ErrorReturnData extends ReturnData<never> {
  constructor(msg = '', status = -1, reason?: string) {
    super('' as never, status, msg)
    if (reason !== undefined) this.reason = reason
  }
}
