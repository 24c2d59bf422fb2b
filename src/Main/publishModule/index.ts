export { addPublishListener } from './addPublishListener.ts'
export { PUBLISH_FACTORY } from './PublishFactory.ts'
export { PublishTaskBase, type PublishFailure } from './PublishTaskBase.ts'
