export const NO_SCENE = 'None'

/** The values of the setting `backgroundScene`, in the order in which they are shown. */
export const SCENE_NAMES = [
  ...[
    NO_SCENE,
    'PetalsDancing',
    'FallenLeaves',
    'Snow',
    'SlowBubble',
    'FastBubble',
    'LightRain',
    'HeavyRain'
  ],
  ...[
    'Firefly',
    'SpaceShip',
    'SpaceTravel',
    'Twinkle',
    'Meteor',
    'Sunshine',
    'Cloud',
    'SunCloud',
    'Balloon',
    'Moon'
  ]
]
