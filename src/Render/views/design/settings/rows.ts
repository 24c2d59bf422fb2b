import type { SettingsTreeNode } from '@share/book/settings/settingsTree.ts'
import type { Component } from 'vue'
import OutputRows from '../editors/OutputRows.vue'
import PtBool from '../editors/PtBool.vue'
import PtColor from '../editors/PtColor.vue'
import PtFile from '../editors/PtFile.vue'
import PtList from '../editors/PtList.vue'
import PtNumber from '../editors/PtNumber.vue'
import PtText from '../editors/PtText.vue'
import PtFormOther from '../popups/PtFormOther.vue'

/** The editor of each type of setting. Each takes its node as `item`. */
export const ROW_EDITORS: Record<string, Component> = {
  ptText: PtText,
  ptNumber: PtNumber,
  ptColor: PtColor,
  ptBool: PtBool,
  ptList: PtList,
  ptFile: PtFile,
  ptOutputsetting: OutputRows,
  ptFormContactabout: PtFormOther,
  ptFormOther: PtFormOther
}

export const drawnChildren = ({ childProperties = [] }: SettingsTreeNode) =>
  childProperties.filter(({ isShow, isHide }) => isShow && !isHide)
