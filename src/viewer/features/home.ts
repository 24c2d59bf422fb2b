import { openAddress } from '../book/addresses.ts'
import type { Feature } from './index.ts'

/** Leads to the author's site, or with "%5%" to that page of the book. */
export const addHome: Feature = ({ toolbar, settings, turner }) => {
  toolbar.add({
    id: 'home',
    icon: 'home',
    text: 'btnHome',
    group: 'start',
    setting: 'HomeButtonVisible',
    run: () => {
      const home = settings.text('HomeURL', '%1%').trim()
      const page = /^%(\d+)%$/.exec(home)?.[1]
      if (page) turner.turnToPage(Number(page))
      else openAddress(home, settings.choice('OpenWindow', ['Blank', 'Self'], 'Blank'))
    }
  })
  settings.reads('HomeURL')
}
