import type { Feature } from './Feature.ts'
import { loadOnDemand } from './loadOnDemand.ts'
import type { Scene } from './onDemand/scenes/Scene.ts'

/** The moving background: snow, rain, stars and the like, behind the book. */
export const addScene: Feature = (viewer) => {
  const { settings } = viewer
  let scene: Scene | null = null
  settings.follow(['backgroundScene'], async () => {
    const name = settings.text('backgroundScene', 'None')
    if (!scene && name === 'None') return
    const { Scene } = await loadOnDemand()
    scene ??= new Scene(viewer.stage, viewer.layout)
    scene.show(settings.text('backgroundScene', 'None'))
  })
}
