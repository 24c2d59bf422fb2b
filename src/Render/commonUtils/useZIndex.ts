const BASE = 2000
let offset = 0

/** One counter for the whole window: whatever takes the next number stands above everything opened before it. */
export const useZIndex = () => ({
  initialZIndex: offset,
  currentZIndex: BASE + offset,
  nextZIndex: () => BASE + ++offset
})
