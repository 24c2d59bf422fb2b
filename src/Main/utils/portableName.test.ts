import { expect, test } from 'vitest'
import { portableName } from './portableName.ts'

test.each([
  ['Jahresbericht für 2025 (fünfte Fassung).pdf', 'Jahresbericht für 2025 (fünfte Fassung).pdf'],
  ['Chapter 1: Intro.pdf', 'Chapter 1_ Intro.pdf'],
  ['a"b?c\\d\n.pdf', 'a_b_c_d_.pdf'],
  ['aux.pdf', '_aux.pdf'],
  ['Com1 .tar.gz', '_Com1 .tar.gz'],
  ['auxiliary.pdf', 'auxiliary.pdf'],
  ['report. ', 'report'],
  ['...', '_'],
  [`${'年'.repeat(80)}.pdf`, `${'年'.repeat(48)}.pdf`]
])('every system takes "%s" as "%s"', (name, expected) => {
  expect(portableName(name)).toBe(expected)
})
