import { leafOf, leafToStage, stageToLeaf } from './BookFrame.ts'
import { apply, distance, type Point } from './geometry.ts'
import type { Direction, PageTurner } from './PageTurner.ts'

/** How near to a corner the mouse makes it curl. */
const CORNER_REACH = 76
/** The strip at a page's edge that turns it, as a share of the page. */
const EDGE_SHARE = 0.13
const SLACK = 10

interface Grip {
  direction: Direction
  /** The corner near the point, on the stage; none at the rest of the edge. */
  corner: Point | null
}

/** Knows where the open book can be taken hold of. Points are those of the stage. */
export class PageEdges {
  constructor(private readonly turner: PageTurner) {}

  /** The page edge at a point, with the way it turns. */
  at(point: Point): Grip | null {
    const frame = this.turner.restingFrame
    const leaf = leafOf(frame)
    for (const direction of [1, -1] as const) {
      if (!this.turner.canTurn(direction)) continue
      const side = this.turner.sideOf(direction)
      const { x, y } = stageToLeaf(frame, side, point)
      if (y < -SLACK || y > leaf.height + SLACK) continue
      if (this.turner.spread[side]) {
        const corner = { x: leaf.width, y: y > leaf.height / 2 ? leaf.height : 0 }
        const isAtCorner =
          x < leaf.width + SLACK && distance(corner, { x, y }) < Math.min(CORNER_REACH, leaf.width / 3)
        if (isAtCorner) return { direction, corner: apply(leafToStage(frame, side), corner) }
        if (x > leaf.width * (1 - EDGE_SHARE) && x < leaf.width + SLACK) return { direction, corner: null }
      } else if (-x > -SLACK && -x < leaf.width * EDGE_SHARE) {
        // A page that stands alone turns back at its spine.
        return { direction, corner: null }
      }
    }
    return null
  }

  /** Which way the page at a point turns; nothing where a page stands alone, since it turns both ways. */
  pageAt(point: Point): Direction | null {
    const { left, right } = this.turner.spread
    if (!left || !right) return null
    const frame = this.turner.restingFrame
    const forward = this.turner.sideOf(1)
    return stageToLeaf(frame, forward, point).x > 0 ? 1 : -1
  }
}
