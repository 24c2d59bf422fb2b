const twoDigits = (part: number) => String(part).padStart(2, '0')

/** Local date and time as YYYY-MM-DD-HH-mm-ss. */
export const dateTimeText = (date = new Date()) =>
  [
    date.getFullYear(),
    date.getMonth() + 1,
    date.getDate(),
    date.getHours(),
    date.getMinutes(),
    date.getSeconds()
  ]
    .map(twoDigits)
    .join('-')
