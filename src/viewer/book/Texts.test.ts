import { expect, it } from 'vitest'
import { Texts } from './Texts.ts'

const german = { language: 'Deutsch', btnPrint: 'Drucken', btnMore: '' }

it.each([
  ['its own text', 'btnPrint', 'Drucken'],
  ['what its author left empty', 'btnMore', ''],
  ['English where a text is missing', 'btnSearch', 'Search']
])('a language shows %s', (_, key, text) => expect(new Texts([german], null).get(key)).toBe(text))
