import { computed, ref } from 'vue'
import { ImageItem, sortImageItems, sortImageItemsByAToZ } from './ImageItem.ts'
import { removeFileProtocolPath } from '@render/commonUtils/paths.ts'
import { moveItem } from '@render/components/lists/moveItem.ts'
import { selectImages2Add } from './selectImages2Add.ts'

/** The source that is a set of pictures. A sort shows a sorted copy, so that the user's own order can come back. */
export function useImages({ onlyOnePic = false } = {}) {
  const imgArr = ref<ImageItem[]>([])
  const isSort = ref(false)
  const sortType = ref(0)
  const imgRealArr = computed(() => {
    if (!isSort.value) return imgArr.value
    const sort = sortType.value === 0 ? sortImageItems : sortImageItemsByAToZ
    return sort(imgArr.value.map(({ imagePath, id }) => new ImageItem(imagePath, id)))
  })

  function pushImages(images: ImageItem[]) {
    if (images.length) imgArr.value = onlyOnePic ? images : [...imgArr.value, ...images]
  }
  const addImages = async (paths: string[]) =>
    pushImages(await selectImages2Add(onlyOnePic ? paths.slice(0, 1) : paths))
  function deleteImage({ id }: ImageItem) {
    imgArr.value = imgArr.value.filter((image) => image.id !== id)
  }
  function setImages(images: ImageItem[]) {
    imgArr.value = images
    isSort.value = false
  }
  function sortImages(kind: number, isOn: boolean) {
    sortType.value = kind
    isSort.value = isOn
  }
  /** Moving a picture makes the order that is shown the user's own. */
  function exchangeImages(from: number, to: number) {
    imgArr.value = moveItem(imgRealArr.value, from, to)
    isSort.value = false
  }

  const imagePaths = computed(() =>
    imgRealArr.value.map(({ imagePath }) => removeFileProtocolPath(imagePath))
  )
  /** What `ImportMultiImage` shows and reports. */
  const imageWidget = computed(() => ({
    imageList: imgRealArr.value,
    isSort: isSort.value,
    sortType: sortType.value,
    onlyOnePic,
    onAddImages: addImages,
    onSortImage: sortImages,
    onExchangeImages: exchangeImages,
    onDeleteImage: deleteImage
  }))

  return { imagePaths, imageWidget, pushImages, setImages }
}
