interface Hill {
  /** The tile's distance from the middle: steps forwards to the right, then steps forwards to the left. */
  at: [number, number]
  height: number
  width: number
}

const hills: Hill[] = [
  { at: [-4, -6], height: 52, width: 6 },
  { at: [1, -6], height: 34, width: 5 },
  { at: [-7, -1], height: 26, width: 5 },
  { at: [5, -3], height: 18, width: 4 },
  { at: [-2, 4], height: 12, width: 4 },
  { at: [3, 5], height: 8, width: 2 },
  { at: [8, 1], height: 10, width: 3 },
]

/** In whole storeys, so that neighbours are level or clearly not. */
const heightAt = (right: number, left: number) =>
  5 *
  Math.round(
    hills.reduce(
      (sum, { at: [x, y], height, width }) =>
        sum + height * Math.exp(-((right - x) ** 2 + (left - y) ** 2) / width),
      0,
    ) / 5,
  )

const REACH = 12
const steps = Array.from({ length: 2 * REACH + 1 }, (_, step) => step - REACH)

/** From the back to the front: each row hides what stands behind it. Tiles of one row only touch. */
const rows = Array.from({ length: 4 * REACH + 1 }, (_, row) => row - 2 * REACH).map((depth) =>
  steps
    .filter((right) => Math.abs(depth - right) <= REACH)
    .map((right) => ({
      x: (2 * right - depth) * 10,
      y: depth * 4.67 - heightAt(right, depth - right),
    })),
)

/** Around the middle of a tile's top. */
const faces = [
  { className: 'fill-surface', x: -10, y: 0, outline: 'l10-4.67 10 4.67v60h-20z' },
  { className: 'fill-accent/17', x: -9, y: 2.4, outline: 'l8 3.8v54l-8-3.8z' },
  { className: 'fill-accent/10', x: 9, y: 2.4, outline: 'l-8 3.8v54l8-3.8z' },
  { className: 'fill-accent/4', x: -9, y: 0, outline: 'l9-4.2 9 4.2-9 4.2z' },
]

/**
 * A plain of pale tiles in the shape of the product's mark. Its middle is level, for something to stand on. An element
 * for each tile would hold up the first frame of the program.
 */
export const TilePlain = ({ className }: { className: string }) => (
  <svg viewBox="-140 -84 280 168" aria-hidden="true" className={className}>
    {rows.flatMap((tiles) =>
      faces.map(({ className, x, y, outline }) => (
        <path
          key={`${tiles[0]?.y} ${className}`}
          className={className}
          d={tiles.map((tile) => `M${tile.x + x} ${tile.y + y}${outline}`).join('')}
        />
      )),
    )}
  </svg>
)
