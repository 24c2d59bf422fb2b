import type { Channel } from '@share/communicationTypes/messageTypes.ts'
import type { ReturnData } from '@share/misc/returnData.ts'
import { hostChannels } from './hostServices.ts'

/** Asks the main process and resolves with the reply's data; fails with the reply's message, whose cause is its reason. */
export async function askMain<Data>(channel: Channel, ...args: unknown[]): Promise<Data> {
  const reply = await hostChannels.request<ReturnData<Data>>(channel, ...args)
  if (reply.status !== 1) throw new Error(reply.msg, { cause: reply.reason })
  return reply.data
}
