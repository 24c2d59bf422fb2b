import type { Component } from 'vue'

export interface SidePanel {
  /** Also names its route, and stands in the store while it is chosen. */
  name: string
  label: () => string
  /** Where the label doesn't say enough. */
  tip?: () => string
  icon: Component
  panel: () => Promise<Component>
  isAtBottom?: boolean
}

/** The panels beside the live preview. The first is the one that an opened book shows. */
export const sidePanels: SidePanel[] = []
