import { inject, ref, type InjectionKey, type Ref } from 'vue'
import type { PublishFormat, PublishParams } from '@share/moduleTypes/publish.ts'

export interface Published {
  type: PublishFormat
  filePath: string
}

/** What the dialog tells the format panels inside it. */
export const IsBatchMode: InjectionKey<Readonly<Ref<boolean>>> = Symbol('IsBatchMode')
/** What the batch does with its books now. */
export const BatchParams: InjectionKey<() => PublishParams | undefined> = Symbol('BatchParams')
export const OnSuccess: InjectionKey<(published: Published) => void> = Symbol('OnSuccess')

export const usePublishContext = () => ({
  isBatch: inject(IsBatchMode, ref(false)),
  batchParams: inject(BatchParams, () => undefined),
  onSuccess: inject(OnSuccess, () => {})
})
