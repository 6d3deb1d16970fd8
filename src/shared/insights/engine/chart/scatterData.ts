/** What a scatter chart draws. */
export interface ScatterDataResult {
  /** One for each colour group, in the order of their first points. */
  series: ScatterSeries[]
  xLabel: string
  yLabel: string
  /** Present when a size is asked for, even if no point has one. */
  sizeLabel?: string
  /** Present when at least one point has a size. */
  minSize?: number
  maxSize?: number
  pointCount: number
  filteredRowCount: number
}

export interface ScatterSeries {
  name: string
  points: ScatterPoint[]
}

export interface ScatterPoint {
  x: number
  y: number
  size?: number
  colorGroup: string
  /** The further fields that the tooltip shows, by their label. */
  tooltipValues?: Map<string, unknown>
}
