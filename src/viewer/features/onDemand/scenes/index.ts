import { balloons, clouds, sunAndClouds, sunshine } from './day.ts'
import { fallenLeaves, petals, snow } from './falling.ts'
import { fireflies, meteors, moon, spaceShip, spaceTravel, twinkle } from './night.ts'
import type { Painter } from './Painter.ts'
import { fastBubbles, heavyRain, lightRain, slowBubbles } from './water.ts'

interface SceneKind {
  make(): Painter
  framesPerSecond: number
}

const quick = (make: () => Painter): SceneKind => ({ make, framesPerSecond: 30 })
/** Clouds and stars move so slowly that fewer frames look the same. */
const slow = (make: () => Painter): SceneKind => ({ make, framesPerSecond: 15 })

/** Every scene by the name that books store; "None" has no painter. */
export const SCENES: Record<string, SceneKind | undefined> = {
  PetalsDancing: quick(petals),
  FallenLeaves: quick(fallenLeaves),
  Snow: quick(snow),
  SlowBubble: quick(slowBubbles),
  FastBubble: quick(fastBubbles),
  LightRain: quick(lightRain),
  HeavyRain: quick(heavyRain),
  Firefly: quick(fireflies),
  SpaceShip: quick(spaceShip),
  SpaceTravel: quick(spaceTravel),
  Twinkle: slow(twinkle),
  Meteor: quick(meteors),
  Sunshine: slow(sunshine),
  Cloud: slow(clouds),
  SunCloud: slow(sunAndClouds),
  Balloon: slow(balloons),
  Moon: slow(moon)
}
