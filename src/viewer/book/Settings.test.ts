import { expect, it, vi } from 'vitest'
import { Settings } from './Settings.ts'

it('takes switches, numbers and colours in every form that books hold', () => {
  const settings = new Settings({
    a: 'Show',
    b: false,
    c: 'no',
    d: '12',
    e: '',
    f: '0x2559D0',
    g: '#11223344',
    h: 'Self'
  })
  expect(['a', 'b', 'c', 'missing', 'e'].map((key) => settings.flag(key, true))).toEqual([
    true,
    false,
    false,
    true,
    true
  ])
  expect(['d', 'e', 'missing'].map((key) => settings.number(key, 5))).toEqual([12, 5, 5])
  expect(['f', 'g', 'a'].map((key) => settings.colour(key))).toEqual(['#2559D0', '#11223344', ''])
  expect(settings.choice('h', ['Blank', 'self'], 'Blank')).toBe('self')
})

it('tells the live preview whether a change shows already', () => {
  const settings = new Settings({ topMargin: 10 })
  const apply = vi.fn()
  settings.follow(['topMargin'], apply)
  expect(settings.change('topMargin', 20)).toBe(true)
  expect(apply).toHaveBeenCalledTimes(2)
  expect(settings.number('topMargin', 0)).toBe(20)
  expect(settings.change('nobodyFollowsThis', 1)).toBe(false)
})
