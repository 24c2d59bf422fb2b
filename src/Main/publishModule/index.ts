export { addPublishListener } from './addPublishListener.ts'
export { PUBLISH_FACTORY } from './PublishFactory.ts'
