// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest'
import '@render/testing/host.ts'
import { store } from '@render/store/index.ts'
import { closeMenus, enterTitle, showDropdown } from './dropdown.ts'

const state = () => ({ open: store.ToolBar.dropdownType, mask: store.Home.showIframeShadow })
const pass = (...names: string[]) => names.map((name) => (enterTitle(name), store.ToolBar.dropdownType))

beforeEach(() => {
  store.ToolBar.$reset()
  store.Home.$reset()
})

test('menus open on a click and follow the pointer until the next click', () => {
  expect(pass('file', 'help')).toEqual(['', ''])
  showDropdown('file')
  expect(state()).toEqual({ open: 'file', mask: true })
  expect(pass('edit', 'help')).toEqual(['edit', 'help'])
  showDropdown('help')
  expect(state()).toEqual({ open: '', mask: false })
  expect(pass('file')).toEqual([''])
})

test('a menu that the pointer leaves closes, and the mask still takes the next click', () => {
  showDropdown('file')
  closeMenus()
  expect(state()).toEqual({ open: '', mask: true })
  showDropdown('file')
  expect(state()).toEqual({ open: 'file', mask: true })
})
