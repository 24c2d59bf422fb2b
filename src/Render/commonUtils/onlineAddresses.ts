import { askMain } from './askMain.ts'

/** Asked each time: the built-in service is started again when it has stopped. */
export const onlineAddresses = () => askMain('GET_ONLINE_ADDRESSES')

/** The hosting service's address, for its interface and its account pages. */
export const webHost = async () => (await onlineAddresses()).OnlineHost
