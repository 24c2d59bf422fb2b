import type { HostServices } from '@share/bridge/hostServices.ts'

/** The services of the window's bridge, under the short names that the window's code uses. */
const host = globalThis as unknown as HostServices

export const hostChannels = host.hostChannels
export const hostFileApi = host.hostFileApi
export const fs = host._fs
export const path = host._path
export const clipboard = host._clipboard
export const shell = host._shell
