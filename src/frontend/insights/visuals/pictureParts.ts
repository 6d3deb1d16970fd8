/*
 * Builds pictures as SVG markup out of small helpers for shapes and out of blocks that know their
 * height and draw themselves at a given top. `stackBlocks` decides where each block goes, so a
 * block needs no knowledge of its neighbors.
 */
import {
  type SvgAttributes,
  type SvgChildren,
  type SvgPicture,
  svgDocument,
  svgElement,
} from '@/shared/svgMarkup'

export type Box = Record<'x' | 'y' | 'width' | 'height', number>

export const rect = (box: Box, rx: number, fill: string, more?: SvgAttributes): string =>
  svgElement('rect', { ...box, rx, fill, ...more })

export const stroked = (stroke: string, width: number, opacity?: number): SvgAttributes => ({
  stroke,
  'stroke-width': width,
  'stroke-opacity': opacity,
})

type Spot = readonly [x: number, y: number]

export const line = ([x1, y1]: Spot, [x2, y2]: Spot, look: SvgAttributes): string =>
  svgElement('line', { x1, y1, x2, y2, ...look })

/** A strip across a picture, drawn where the one before it ends. */
export interface Block {
  height: number
  draw: (top: number) => SvgChildren
}

export const space = (height: number): Block => ({ height, draw: () => [] })

/** A picture of the blocks, one below the other. `rx` rounds its corners. */
export const stackBlocks = (
  blocks: (Block | false)[],
  width: number,
  { fill, rx, leastHeight = 0 }: { fill: string; rx: number; leastHeight?: number },
): SvgPicture => {
  // `bottom` moves on before a block draws, so its top is `bottom - height`: heights of 30, 10 and
  // 50 give tops of 0, 30 and 40. The final height can be read only after this pass.
  let bottom = 0
  const lines = blocks
    .filter((block) => block !== false)
    .flatMap(({ height, draw }) => {
      bottom += height
      return draw(bottom - height)
    })
  // The background comes first in the document because SVG paints later elements over earlier
  // ones.
  const height = Math.max(leastHeight, bottom)
  return svgDocument(width, height, [rect({ x: 0, y: 0, width, height }, rx, fill), ...lines])
}
