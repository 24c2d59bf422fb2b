/** A player that has stood still for so many milliseconds gets nothing more over its line. */
const LONGEST_STALL = 10_000
let movedAt = 0

for (const name of ['play', 'timeupdate'])
  document.addEventListener(
    name,
    ({ target }) => {
      if (!(target as HTMLMediaElement).loop) movedAt = performance.now()
    },
    // These events don't bubble.
    true
  )

/** Those on the pages that play or fill the screen. What plays on and on would hold its page for ever. */
export const playersInUse = () =>
  [...document.querySelectorAll<HTMLMediaElement>('.fx-player')].filter(
    (player) =>
      player === document.fullscreenElement ||
      (!player.paused && !player.loop && performance.now() - movedAt < LONGEST_STALL)
  )

export const isPlayerFullScreen = () => document.fullscreenElement?.matches('.fx-player') === true

export const filmInUse = () => playersInUse().find((player) => player.matches('video'))
