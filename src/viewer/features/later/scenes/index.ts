import { balloons, clouds, sunAndClouds, sunshine } from './day.ts'
import { fallenLeaves, petals, snow } from './falling.ts'
import { fireflies, meteors, moon, spaceShip, spaceTravel, twinkle } from './night.ts'
import type { Painter } from './Painter.ts'
import { fastBubbles, heavyRain, lightRain, slowBubbles } from './water.ts'

/** Every scene by the name that books store; "None" has no painter. */
export const SCENES: Record<string, (() => Painter) | undefined> = {
  PetalsDancing: petals,
  FallenLeaves: fallenLeaves,
  Snow: snow,
  SlowBubble: slowBubbles,
  FastBubble: fastBubbles,
  LightRain: lightRain,
  HeavyRain: heavyRain,
  Firefly: fireflies,
  SpaceShip: spaceShip,
  SpaceTravel: spaceTravel,
  Twinkle: twinkle,
  Meteor: meteors,
  Sunshine: sunshine,
  Cloud: clouds,
  SunCloud: sunAndClouds,
  Balloon: balloons,
  Moon: moon
}
