import type { HostServices } from '../../src/share/bridge/hostServices.ts'
import type { DataOf, DataRequestName } from '../../src/share/communicationTypes/messageTypes.ts'
import type { ReturnData } from '../../src/share/misc/returnData.ts'
import type { Program } from './program.ts'

/** Asks the main process as the window does. Gives the reply's data, or fails with its message. */
export const askMain = <Name extends DataRequestName>({ page }: Program, channel: Name, ...args: unknown[]) =>
  page.evaluate(
    async (channel, args) => {
      const { hostChannels } = window as unknown as HostServices
      const reply = (await hostChannels.request(channel, ...(args as never))) as ReturnData
      if (reply.status !== 1) throw new Error(reply.msg)
      return reply.data
    },
    channel,
    args
  ) as Promise<DataOf<Name>>
