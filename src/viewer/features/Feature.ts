import type { Viewer } from '../Viewer.ts'

/** A feature adds itself to the viewer: a button, a panel, a behaviour. */
export type Feature = (viewer: Viewer) => void
