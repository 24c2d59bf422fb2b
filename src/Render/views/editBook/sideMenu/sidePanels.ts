import { AudioLines, Lock, Palette } from '@lucide/vue'
import type { Component } from 'vue'
import { i18n } from '@render/commonUtils/lang/i18n.ts'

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
export const sidePanels: SidePanel[] = [
  {
    name: 'design',
    label: () => i18n.t('primarySider.design'),
    icon: Palette,
    panel: async () => (await import('@render/views/design/index.ts')).LeftDesign
  },
  {
    name: 'assist',
    label: () => i18n.t('primarySider.assist'),
    icon: AudioLines,
    panel: () => import('@render/views/assistant/index.ts')
  },
  {
    name: 'password',
    label: () => i18n.t('primarySider.password'),
    icon: Lock,
    panel: () => import('@render/views/password/index.ts'),
    isAtBottom: true
  }
]
