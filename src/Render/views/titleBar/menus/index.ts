import type { Menu } from './menu'
import { ToolBarExport } from './ToolBarExport'
import { ToolBarFile } from './ToolBarFile'
import { ToolBarHelp } from './ToolBarHelp'
import { ToolBarOption } from './ToolBarOption'

/** From left to right. */
export const menus: Menu[] = [ToolBarFile, ToolBarExport, ToolBarOption, ToolBarHelp]
