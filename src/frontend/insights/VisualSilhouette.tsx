/*
 * Draws a small, data-free picture for a visual type. The shapes are built once when the module
 * loads, all in the coordinates of a box 120 wide and 72 high, and a table maps types to them.
 * Related types share one drawing. The component only picks a drawing and wraps it in the svg,
 * whose round line caps and missing fill the shapes inherit unless they set their own.
 */
import type { ReactNode } from 'react'
import type { VisualType } from '@/shared/insights/visualType'

const dashboard = (
  <>
    <rect x="8" y="6" width="50" height="28" rx="4" className="fill-accent/20" />
    <rect x="62" y="6" width="50" height="28" rx="4" className="fill-warm/45" />
    <rect x="8" y="38" width="33" height="28" rx="4" className="fill-accent/35" />
    <rect x="45" y="38" width="67" height="28" rx="4" className="fill-accent/15" />
    <path d="m15 27 10-8 8 4 9-9 9-2" strokeWidth="2.5" className="stroke-accent" />
    <path d="M53 52h9v9h-9zM81 49h9v12h-9zM95 43h9v18h-9z" className="fill-accent/70" />
    <path d="M67 45h9v16h-9z" className="fill-warm" />
  </>
)

/**
 * The horizontal center doubles as the React key, so no two markers may share a cx.
 */
const MARKERS = [
  { cx: 62, cy: 26, r: 10, fill: 'fill-warm' },
  { cx: 31, cy: 33, r: 7, fill: 'fill-accent' },
  { cx: 91, cy: 36, r: 7.5, fill: 'fill-accent' },
  { cx: 58, cy: 51, r: 6, fill: 'fill-accent' },
]

/**
 * A marker is a faint disc with a solid core of 0.4 times its radius: r 10 gives a core of 4.
 */
const map = (
  <>
    <path
      d="M13 24c5-13 20-15 33-12s20-7 35-3 28 10 27 25-11 17-19 24-20 3-30 7-15-8-27-11S7 38 13 24z"
      strokeWidth="1.5"
      className="fill-accent/12 stroke-accent/35"
    />
    {MARKERS.map(({ fill, r, ...center }) => (
      <g key={center.cx} className={fill}>
        <circle {...center} r={r} opacity="0.3" />
        <circle {...center} r={r * 0.4} />
      </g>
    ))}
  </>
)

/**
 * Accents the third shape of a row, as the index counts from zero.
 */
const warmThird = (index: number) => (index === 2 ? 'fill-warm' : 'fill-accent')

/**
 * Bars stand on the line y = 66, so y is 66 minus the height: the first, 22 high, starts at y 44,
 * the last, 54 high, at y 12. Opacity climbs from 0.4 to 0.92. Heights serve as keys and must
 * differ.
 */
const bars = [22, 36, 30, 46, 54].map((height, index) => (
  <rect
    key={height}
    x={12 + index * 20}
    y={66 - height}
    width="15"
    height={height}
    rx="3"
    opacity={0.4 + index * 0.13}
    className={warmThird(index)}
  />
))

/**
 * Ranked from longest to shortest and fading from 0.85 to 0.49. Widths serve as keys and must
 * differ.
 */
const horizontalBars = [92, 72, 56, 38].map((width, index) => (
  <rect
    key={width}
    x="14"
    y={9 + index * 14.5}
    width={width}
    height="10"
    rx="3"
    opacity={0.85 - index * 0.12}
    className={warmThird(index)}
  />
))

/**
 * Used twice, as the line and as the upper edge of the area. The area closes through y 66 and back
 * to x 10, so the path must keep starting at x 10. The two dots in the drawing sit on its points
 * 70,22 and 110,10 and must move with them.
 */
const ZIGZAG = 'M10 56 30 38 48 45 70 22 88 30 110 10'

const line = (
  <>
    <path d={`${ZIGZAG}V66H10z`} className="fill-accent/15" />
    <path d={ZIGZAG} strokeWidth="3.5" className="stroke-accent" />
    <circle cx="70" cy="22" r="4.5" className="fill-warm" />
    <circle cx="110" cy="10" r="4.5" className="fill-accent" />
  </>
)

/** In per cent of the ring. */
const ARCS = [
  { from: 0, length: 52, stroke: 'stroke-accent/80' },
  { from: 53.3, length: 27, stroke: 'stroke-warm' },
  { from: 81.6, length: 17, stroke: 'stroke-mint-fg/80' },
]

/**
 * With a path length of 100, dashes are measured in per cent. The gap of 100 keeps a dash from
 * repeating, and the negative offset pushes its start forward to `from`. The second arc thus runs
 * from 53.3 to 80.3, which leaves 1.3 before the third. Butt caps override the svg's round ones,
 * which would cover these gaps.
 */
const ring = ARCS.map(({ from, length, stroke }) => (
  <circle
    key={from}
    cx="72"
    cy="36"
    r="24"
    pathLength="100"
    strokeWidth="13"
    strokeLinecap="butt"
    strokeDasharray={`${length} 100`}
    strokeDashoffset={-from}
    className={stroke}
  />
))

/**
 * The relative curves end at 112,12, so the fill's step of 54 down lands on y 66 before it returns
 * to x 8. A changed end point needs another step.
 */
const SPARK = 'M8 56c16 0 20-16 36-16s16 4 28-6 20-20 40-22'

const sparkline = (
  <>
    <path d={`${SPARK}v54H8z`} className="fill-mint-fg/15" />
    <path d={SPARK} strokeWidth="3" className="stroke-mint-fg" />
  </>
)

const tree = (
  <>
    <rect x="6" y="28" width="30" height="16" rx="4" className="fill-accent/75" />
    <path d="M36 36c16 0 16-22 32-22" strokeWidth="3" className="stroke-warm" />
    <path d="M36 36h32M36 36c16 0 16 22 32 22" strokeWidth="1.75" className="stroke-accent/45" />
    <rect x="68" y="7" width="44" height="14" rx="4" className="fill-warm" />
    <rect x="68" y="29" width="34" height="14" rx="4" className="fill-accent/55" />
    <rect x="68" y="51" width="24" height="14" rx="4" className="fill-accent/35" />
  </>
)

const SHADES = [0.14, 0.3, 0.5, 0.72]

/**
 * The formula scatters the shades without randomness, so the picture stays the same. Row 0 takes
 * the shades 0, 3, 2, 1 and repeats; row 1 starts at 5 % 4 = 1, one step further along.
 */
const calendar = [0, 1, 2, 3].flatMap((row) =>
  [0, 1, 2, 3, 4, 5, 6].map((column) => (
    <rect
      key={`${row} ${column}`}
      x={14 + column * 14}
      y={10 + row * 14}
      width="10"
      height="10"
      rx="2.5"
      opacity={SHADES[(3 * column + 5 * row) % SHADES.length]}
      className="fill-mint-fg"
    />
  )),
)

/**
 * The arc covers 76 of the ring's 100 parts. The rotation starts it at the top, where a circle's
 * outline would otherwise begin at the right.
 */
const scorecard = (
  <g strokeWidth="7">
    <circle cx="30" cy="36" r="19" className="stroke-accent/15" />
    <circle
      cx="30"
      cy="36"
      r="19"
      pathLength="100"
      strokeDasharray="76 100"
      transform="rotate(-90 30 36)"
      className="stroke-mint-fg/85"
    />
    <path d="M66 21h44" className="stroke-mint-fg/75" />
    <path d="M66 36h33" className="stroke-warm" />
    <path d="M66 51h22" className="stroke-accent/65" />
  </g>
)

const pivot = (
  <>
    <rect x="10" y="8" width="100" height="11" rx="3" className="fill-accent/55" />
    {[
      { y: 24, width: 50, fill: 'fill-mint-fg/60' },
      { y: 39, width: 72, fill: 'fill-accent/60' },
      { y: 54, width: 32, fill: 'fill-warm' },
    ].map(({ y, width, fill }) => (
      <g key={y}>
        <rect x="10" y={y} width="22" height="10" rx="3" className="fill-accent/25" />
        <rect x="38" y={y} width={width} height="10" rx="3" className={fill} />
      </g>
    ))}
  </>
)

/**
 * The third and the last dot are warm: the third through the shared helper, the last by its own
 * check.
 */
const dots = [
  { cx: 18, cy: 56, r: 5 },
  { cx: 40, cy: 43, r: 7 },
  { cx: 61, cy: 46, r: 5.5 },
  { cx: 80, cy: 27, r: 8.5 },
  { cx: 103, cy: 15, r: 6.5 },
].map((dot, index) => (
  <circle
    key={dot.cx}
    {...dot}
    opacity={0.4 + index * 0.14}
    className={index === 4 ? 'fill-warm' : warmThird(index)}
  />
))

/**
 * The record type makes the compiler ask for a drawing when a visual type is added.
 */
const drawings: Record<VisualType, ReactNode> = {
  dashboard,
  geo_region: map,
  geo_points: map,
  bar: bars,
  stacked_bar: bars,
  horizontal_bar: horizontalBars,
  line,
  area: line,
  pie: ring,
  donut: ring,
  kpi: sparkline,
  decomp: tree,
  calendar,
  scorecard,
  pivot_grid: pivot,
  scatter: dots,
}

/** What a kind of visual looks like, without any data. */
export const VisualSilhouette = ({
  visualType,
  className,
}: {
  /**
   * A type that the table lacks at run time, for instance one read from a file, falls back to the
   * dots.
   */
  visualType: VisualType
  className?: string
}) => (
  <svg
    viewBox="0 0 120 72"
    fill="none"
    strokeLinecap="round"
    strokeLinejoin="round"
    aria-hidden="true"
    className={className}
  >
    {drawings[visualType] ?? dots}
  </svg>
)
