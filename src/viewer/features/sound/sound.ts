import { safeAddress } from '@viewer/book/addresses.ts'
import { element, endPlaying, setAttributes } from '@viewer/dom.ts'
import { PaperSound } from './PaperSound.ts'
import type { Feature } from '../Feature.ts'

/** The rustle of turning pages and the music of the book, with one button for both. */
export const addSound: Feature = ({ settings, toolbar, turner, opened, silenced, replaced }) => {
  const paper = new PaperSound()
  const music = element('audio', { preload: 'none', ended: () => playAgain() })
  let isOn = true
  let isOpen = false
  let played = 0

  const button = toolbar.add({
    id: 'sound',
    icon: 'soundOn',
    text: 'btnSoundOff',
    group: 'end',
    setting: 'BackgroundSoundButtonVisible',
    run: () => turnSound(!isOn)
  })

  function turnSound(on: boolean) {
    isOn = on
    toolbar.relabel(button, on ? 'soundOn' : 'soundOff', on ? 'btnSoundOff' : 'btnSoundOn')
    if (on) startMusic()
    else music.pause()
  }

  function startMusic() {
    // Browsers refuse sound until the reader has done something; the next click tries again.
    if (isOn && isOpen && music.src && music.paused && !isFinished()) void music.play().catch(() => {})
  }

  const isFinished = () => !music.loop && played >= Math.max(1, settings.number('BackgroundSoundLoop', 1))

  function playAgain() {
    played++
    startMusic()
  }

  settings.follow(['BackgroundSoundURL'], () => {
    played = 0
    setAttributes(music, { src: safeAddress(settings.text('BackgroundSoundURL')) })
    startMusic()
  })
  settings.follow(['bgSoundVol'], () => {
    music.volume = Math.min(100, Math.max(0, settings.number('bgSoundVol', 50))) / 100
  })
  settings.follow(['BackgroundSoundLoop'], () => {
    music.loop = settings.number('BackgroundSoundLoop', -1) < 0
    startMusic()
  })
  settings.reads('ZideSound')

  // The loading screen may play a video with a sound of its own.
  opened.on(() => {
    isOpen = true
    startMusic()
  })
  for (const name of ['pointerup', 'keydown']) document.addEventListener(name, startMusic)
  document.addEventListener('visibilitychange', () => (document.hidden ? music.pause() : startMusic()))
  turner.turned.on(() => {
    if (isOn && turner.isMoving && settings.flag('ZideSound', true)) paper.play(turner.rules.flippingTime)
  })
  silenced.on(() => turnSound(false))
  replaced.on(() => endPlaying(music))
}
