import type { BareEvent, EmitTypes, EventName } from '@share/communicationTypes/emitTypes.ts'

type Handler<Name extends EventName> = (payload: EmitTypes[Name]) => void

const handlers = new Map<EventName, Handler<never>[]>()

/** The window's event bus: panels tell each other what changed without knowing each other. */
export const emitter = {
  on<Name extends EventName>(event: Name, handler: Handler<Name>) {
    handlers.set(event, [...(handlers.get(event) ?? []), handler])
  },

  /** Takes back one registration of exactly this handler. */
  off<Name extends EventName>(event: Name, handler: Handler<Name>) {
    const registered = handlers.get(event) ?? []
    const index = registered.indexOf(handler)
    if (index >= 0) handlers.set(event, registered.toSpliced(index, 1))
  },

  /** Calls every handler at once, in the order of registration. */
  emit<Name extends EventName>(
    event: Name,
    ...[payload]: Name extends BareEvent ? [] : [payload: EmitTypes[Name]]
  ) {
    for (const handler of handlers.get(event) ?? []) handler(payload as never)
  }
}
