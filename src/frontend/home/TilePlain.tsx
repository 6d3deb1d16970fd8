interface Hill {
  /** Tiles from the middle: so many forwards to the right, so many forwards to the left. */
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

const reach = 12
const steps = Array.from({ length: 2 * reach + 1 }, (_, step) => step - reach)

/** From the back to the front: each tile hides what stands behind it. */
const tiles = steps
  .flatMap((right) => steps.map((left) => ({ right, left })))
  .sort((a, b) => a.right + a.left - b.right - b.left)
  .map(({ right, left }) => ({
    x: (right - left) * 10,
    y: (right + left) * 4.67 - heightAt(right, left),
  }))

/** A plain of pale tiles in the shape of the product's mark. Its middle is level, for something to stand on. */
export const TilePlain = ({ className }: { className: string }) => (
  <svg viewBox="-140 -84 280 168" aria-hidden="true" className={className}>
    <symbol id="tile" overflow="visible">
      <path className="fill-surface" d="M-10 0 0-4.67 10 0v60H-10z" />
      <path className="fill-accent/17" d="M-9 2.4-1 6.2v54l-8-3.8z" />
      <path className="fill-accent/10" d="M9 2.4 1 6.2v54l8-3.8z" />
      <path className="fill-accent/4" d="M-9 0 0-4.2 9 0 0 4.2z" />
    </symbol>
    {tiles.map(({ x, y }) => (
      <use key={`${x} ${y}`} href="#tile" x={x} y={y} />
    ))}
  </svg>
)
