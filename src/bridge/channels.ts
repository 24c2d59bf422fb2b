import type { HostChannels } from '@share/bridge/hostServices.ts'
import { ask, onNotification, tell } from './host.ts'

type Callback = (event: unknown, payload: never) => void

const callbacks = new Map<string, Callback[]>()

onNotification((channel, payload) => {
  const listening = callbacks.get(channel) ?? []
  for (const callback of listening) callback({}, payload as never)
  return listening.length > 0
})

const subscribe = (channel: string, callback: Callback) => {
  callbacks.set(channel, [...(callbacks.get(channel) ?? []), callback])
}

export const hostChannels: HostChannels = {
  request: ask,
  send: tell,
  subscribe,
  subscribeOnce(channel, callback: Callback) {
    const once: Callback = (event, payload) => {
      callbacks.set(channel, callbacks.get(channel)?.filter((other) => other !== once) ?? [])
      callback(event, payload)
    }
    subscribe(channel, once)
  },
  unsubscribeAll: (channel) => void callbacks.delete(channel)
}
