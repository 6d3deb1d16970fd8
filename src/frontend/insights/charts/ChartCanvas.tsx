import type { CSSProperties } from 'react'
import { AwaitParts, lazyPart } from '@/frontend/common/lazyPart'
import { cx } from '@/frontend/ui/cx'
import type { DrawnChartProps } from './canvas/DrawnChart'
import './canvas/chartFonts.css'

const loadFonts = () =>
  Promise.allSettled(['Inter', 'JetBrains Mono'].map((family) => document.fonts.load(`12px "${family}"`)))

/** Waits for the fonts as well: text on a canvas doesn't change when its font arrives later. */
const loadChart = async () => {
  const [module] = await Promise.all([import('./canvas/DrawnChart'), loadFonts()])
  return module
}

const DrawnChart = lazyPart(loadChart, 'DrawnChart')

// The chart code loads while the first rows are read. A failure shows when the chart is drawn.
loadChart().catch(() => {})

interface ChartCanvasProps extends DrawnChartProps {
  /** Absent: as large as the parent. */
  className?: string
  style?: CSSProperties
}

/** Draws a chart option, and gives its host a handle for exports. */
export const ChartCanvas = ({ className = 'size-full', style, ...chart }: ChartCanvasProps) => (
  <div className={cx('relative', className)} style={{ minHeight: 120, ...style }}>
    <AwaitParts>
      <DrawnChart {...chart} />
    </AwaitParts>
  </div>
)
