import { ErrorReturnData, ReturnData } from '@share/misc/returnData.ts'
import type { Channels } from '../channels.ts'
import { onlineAddresses } from './onlineAddresses.ts'

export { onlineAddresses, startOnlineService, storageFingerprint } from './onlineAddresses.ts'

export function addOnlineServiceListener(channels: Channels) {
  channels.handle('GET_ONLINE_ADDRESSES', () =>
    onlineAddresses().then(
      (addresses) => new ReturnData(addresses),
      (error: Error) => new ErrorReturnData(error.message)
    )
  )
}
