export { addPublishListener } from './addPublishListener'
export { PUBLISH_FACTORY } from './PublishFactory'
