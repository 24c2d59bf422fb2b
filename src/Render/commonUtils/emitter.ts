import type { EmitTypes } from '@share/communicationTypes/emitTypes.ts'

// What a payload holds is agreed between an event's sender and its listeners.
// eslint-disable-next-line @typescript-eslint/no-explicit-any
type Handler = (payload?: any) => void

const handlers = new Map<EmitTypes, Handler[]>()

/** The window's event bus: panels tell each other what changed without knowing each other. */
export const emitter = {
  on(event: EmitTypes, handler: Handler) {
    handlers.set(event, [...(handlers.get(event) ?? []), handler])
  },

  /** Takes back one registration of exactly this handler. */
  off(event: EmitTypes, handler: Handler) {
    const registered = handlers.get(event) ?? []
    const index = registered.indexOf(handler)
    if (index >= 0) handlers.set(event, registered.toSpliced(index, 1))
  },

  /** Calls every handler at once, in the order of registration. */
  emit(event: EmitTypes, payload?: unknown) {
    for (const handler of handlers.get(event) ?? []) handler(payload)
  }
}
