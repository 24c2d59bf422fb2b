import {
  BLOCKING_ADDRESS,
  HOST_TO_PAGE,
  PAGE_TO_HOST,
  decode,
  encode,
  type FromHost,
  type HostChannel,
  type Outcome,
  type ToHost
} from '@share/bridge/wire.ts'

/** Written around this script by the shell. */
declare const HOST_SECRET: string

/** Says whether somebody listens. */
type Notify = (channel: string, payload: unknown) => boolean

const waiting = new Map<number, { resolve: (value: never) => void; reject: (error: Error) => void }>()
let lastId = 0
let notify: Notify = () => false

const toHost = Reflect.get(globalThis, PAGE_TO_HOST) as (message: string) => void
const post = (message: Omit<ToHost, 'secret'>) => toHost(encode({ secret: HOST_SECRET, ...message }))

Object.defineProperty(globalThis, HOST_TO_PAGE, {
  value: (text: string) => {
    const message = decode<FromHost>(text)
    if ('channel' in message) return notify(message.channel, message.payload)
    const asked = waiting.get(message.answerTo)
    waiting.delete(message.answerTo)
    if ('error' in message.outcome) asked?.reject(new Error(message.outcome.error))
    else asked?.resolve(message.outcome.value as never)
  }
})

export const onNotification = (f: Notify) => {
  notify = f
}

export const tell = (channel: string, ...args: unknown[]) => post({ channel, args })

export function ask<T>(channel: string, ...args: unknown[]): Promise<T> {
  const id = ++lastId
  return new Promise((resolve, reject) => {
    waiting.set(id, { resolve, reject })
    post({ id, channel, args })
  })
}

/** Holds up the page until the host has answered. */
export function askBlocking<T>(channel: HostChannel, ...args: unknown[]): T {
  const request = new XMLHttpRequest()
  request.open('POST', BLOCKING_ADDRESS, false)
  request.send(encode({ secret: HOST_SECRET, channel, args }))
  const outcome = decode<Outcome>(request.responseText)
  if ('error' in outcome) throw new Error(outcome.error)
  return outcome.value as T
}
