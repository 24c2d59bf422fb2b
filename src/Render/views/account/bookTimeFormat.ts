import { dateTimeText } from '@share/tools/time.ts'

const FIELDS = ['YYYY', 'MM', 'DD', 'HH', 'mm', 'ss']

/** A time of the service, in seconds since 1970 or written out, as local time. What is no time stays as it is. */
export function bookTimeFormat(time: string | number, pattern = 'YYYY-MM-DD HH:mm') {
  const date = new Date(/^\d+$/.test(String(time)) ? Number(time) * 1000 : time)
  if (Number.isNaN(date.getTime())) return String(time)
  const values = dateTimeText(date).split('-')
  return FIELDS.reduce((text, field, index) => text.replace(field, values[index]), pattern)
}
