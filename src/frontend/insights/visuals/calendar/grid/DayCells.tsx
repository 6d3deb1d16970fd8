import { memo } from 'react'
import { type CalendarScene, colorOfDay } from '@/frontend/insights/visuals/calendar/calendarScene'
import { isSelected } from '@/frontend/insights/visuals/calendar/calendarSelection'
import { formatUtcPrettyDate, formatValue } from '@/frontend/insights/visuals/calendar/calendarTexts'
import type { CalendarCell } from '@/shared/insights/engine/calendar/calendarHeatmap'
import type { GridGeometry } from './gridGeometry'

interface DayCellsProps
  extends Pick<CalendarScene, 'model' | 'ramp' | 'selection' | 'spotlight'>,
    Pick<GridGeometry, 'cellSize' | 'pitch'> {
  cells: CalendarCell[]
  isCircle: boolean
  /** The one day that Tab reaches. */
  tabStop: string | undefined
  /** The delay before the first day while the days appear as a wave. */
  waveDelayMs: number | undefined
}

/** The grid has the listeners, and hovering a day changes no prop, so it redraws no cell. */
export const DayCells = memo((props: DayCellsProps) => {
  const { cells, model, ramp, selection, spotlight, cellSize, pitch, isCircle, tabStop, waveDelayMs } = props
  const inset = isCircle ? 0.5 : 0
  const size = cellSize - 2 * inset
  return cells.map((cell) => {
    const { date, value, level, weekCol, dayRow } = cell
    const isLit = spotlight === 'peak' ? date === model.summary.peakDay?.date : level === spotlight
    const amount = value === null ? 'No activity' : formatValue(value, model)
    return (
      // biome-ignore lint/a11y/useSemanticElements: a drawing has no table cells
      <rect
        key={date}
        role="gridcell"
        aria-label={`${formatUtcPrettyDate(cell)}: ${amount} ${model.measureLabel} (Level ${level})`}
        aria-selected={isSelected(selection, date) || undefined}
        tabIndex={date === tabStop ? 0 : -1}
        data-date={date}
        data-level={level}
        data-lit={isLit || undefined}
        x={weekCol * pitch + inset}
        y={dayRow * pitch + inset}
        width={size}
        height={size}
        rx={isCircle ? size / 2 : 3}
        fill={colorOfDay(cell, ramp)}
        style={
          waveDelayMs === undefined
            ? undefined
            : { animationDelay: `${waveDelayMs + weekCol * 8 + dayRow * 10}ms` }
        }
      />
    )
  })
})
