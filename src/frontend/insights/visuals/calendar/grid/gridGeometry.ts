import type { SizeTier } from '@/frontend/insights/visuals/useSizeTier'
import type { CalendarConfig } from '@/shared/insights/calendarConfig'
import { type CalendarGrid, isActiveDay } from '@/shared/insights/engine/calendar/calendarHeatmap'

/** In drawing units: on the screen a grid takes the width that it is given. */
export interface GridGeometry {
  showMonths: boolean
  showWeekdays: boolean
  cellSize: number
  pitch: number
  /** The position of the first cell. */
  left: number
  top: number
  width: number
  height: number
}

export const measureGrid = (weekCount: number, tileTier: SizeTier, config: CalendarConfig): GridGeometry => {
  const [cellSize, cellGap] = tileTier === 'wide' || tileTier === 'medium' ? [11.5, 3] : [13, 3.5]
  const pitch = cellSize + cellGap
  const showMonths = config.showMonthLabels && tileTier !== 'small'
  const showWeekdays = config.showWeekdayLabels && tileTier !== 'small'
  const [left, top] = [showWeekdays ? 30 : 2, showMonths ? 18 : 2]
  const span = (cells: number) => cells * pitch - cellGap + 4
  const [width, height] = [Math.ceil(left + span(weekCount)), Math.ceil(top + span(7))]
  return { showMonths, showWeekdays, cellSize, pitch, left, top, width, height }
}

/** Keeps the last weeks with data. The label and the figures remain those of the whole grid. */
export const sliceTrailingWeeksGrid = (grid: CalendarGrid, maxWeeks: number): CalendarGrid => {
  if (grid.weekCount <= maxWeeks) return grid
  const end = Math.max(maxWeeks, ...grid.cells.filter(isActiveDay).map(({ weekCol }) => weekCol + 1))
  const start = end - maxWeeks
  const isKept = (week: number) => week >= start && week < end
  return {
    ...grid,
    weekCount: maxWeeks,
    cells: grid.cells.flatMap((cell) =>
      isKept(cell.weekCol) ? { ...cell, weekCol: cell.weekCol - start } : [],
    ),
    monthLabels: grid.monthLabels.flatMap((month) =>
      isKept(month.colIndex) ? { ...month, colIndex: month.colIndex - start } : [],
    ),
  }
}
