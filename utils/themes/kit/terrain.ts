import { clamp, mix, smooth, times, type Rgb } from './colour.ts'
import { SCALE, WIDTH, type Layer } from './picture.ts'

/** A spot of ground: `x` runs to the right, `z` away from the eye. */
interface Ground {
  x: number
  z: number
  height: number
  /** 1 where it is level, 0 on a wall. */
  level: number
  /** How much sun it gets, from 0 to 1. */
  sun: number
}

interface Terrain {
  horizon: number
  eye: number
  near: number
  far: number
  /** The way to the sun: right, up, away. */
  sun: [number, number, number]
  height(x: number, z: number): number
  colour(ground: Ground): Rgb
}

const FOCAL_LENGTH = 1400
const STRIDE = 0.0009

/** Land in perspective. Each column of pixels is walked from near to far, and takes what rises above all before. */
export const terrain =
  (land: Terrain): Layer =>
  (pixels) => {
    for (let column = 0; column < pixels.width; column++) {
      const sums: Rgb[] = Array.from({ length: pixels.height }, () => [0, 0, 0])
      const covers = new Float32Array(pixels.height)
      let top = NaN
      let stride = STRIDE
      for (let z = land.near; z < land.far; z *= 1 + stride) {
        const x = ((column / SCALE - WIDTH / 2) / FOCAL_LENGTH) * z
        const height = land.height(x, z)
        const y = clamp((land.horizon + ((land.eye - height) * FOCAL_LENGTH) / z) * SCALE, 0, pixels.height)
        if (y < top) {
          const colour = land.colour(groundAt(land, x, z, height))
          for (let row = Math.floor(y); row < top; row++) {
            const cover = Math.min(row + 1, top) - Math.max(row, y)
            covers[row] += cover
            for (let i = 0; i < 3; i++) sums[row][i] += colour[i] * cover
          }
        }
        // On a steep face the steps shorten, until each climbs about one pixel.
        stride = y < top ? clamp(stride / (top - y), STRIDE / 12, STRIDE) : STRIDE
        if (!(y >= top)) top = y
      }
      for (const [row, cover] of covers.entries()) {
        if (cover) pixels.set(column, row, mix(pixels.get(column, row), times(sums[row], 1 / cover), cover))
      }
    }
  }

function groundAt({ height: heightAt, sun }: Terrain, x: number, z: number, height: number): Ground {
  const step = z * 0.001
  const [right, away] = [(height - heightAt(x + step, z)) / step, (height - heightAt(x, z + step)) / step]
  const level = 1 / Math.hypot(right, 1, away)
  let light = clamp(((right * sun[0] + sun[1] + away * sun[2]) * level) / Math.hypot(...sun))
  for (let way = z * 0.01; light > 0 && way < z * 0.3; way *= 1.6) {
    const clearance = height + sun[1] * way - heightAt(x + sun[0] * way, z + sun[2] * way)
    light *= smooth(-0.08, 0.06, clearance / way)
  }
  return { x, z, height, level, sun: light }
}
