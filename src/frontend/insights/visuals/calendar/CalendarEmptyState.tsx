/*
 * Fills the calendar's place while no date field is set. A faint preview is drawn from the scene's
 * ramp and cell shape, so style choices show before there is data. While editing with at least one
 * date field at hand, buttons offer to build the chart or to add a date; otherwise only the
 * preview and the text remain.
 */
import { Calendar, Sparkles } from 'lucide-react'
import type { VisualProps } from '@/frontend/insights/visuals/visual'
import { Button } from '@/frontend/ui/Button'
import { EmptyState } from '@/frontend/ui/EmptyState'
import { type CalendarScene, colorOfDay } from './calendarScene'

/**
 * Twelve columns by four rows, with levels from 0 to 4. Index 14 gives column 2 and row 1, so x =
 * 30, y = 14 and level (6 + 5) % 5 = 1. The last cell ends at 170.5 by 50, inside the 176 by 54
 * view box; more cells would need a larger box.
 */
const MARKS = Array.from({ length: 48 }, (_, index) => {
  const [column, row] = [index % 12, Math.floor(index / 12)]
  return { x: 14.5 * column + 1, y: 13 * row + 1, level: (3 * column + 5 * row) % 5 }
})

/** Shows the chosen shape and colours before there are days. */
const Preview = ({ scene: { ramp, config } }: { scene: CalendarScene }) => (
  <svg width="176" height="54" viewBox="0 0 176 54" aria-hidden="true" className="opacity-40">
    {MARKS.map(({ x, y, level }) => (
      <rect
        key={`${x} ${y}`}
        x={x}
        y={y}
        width="10"
        height="10"
        rx={config.cellShape === 'circle' ? 5 : 2.5}
        fill={colorOfDay({ level }, ramp)}
        stroke={level === 0 ? ramp.emptyStroke : undefined}
        strokeWidth="0.75"
      />
    ))}
  </svg>
)

interface CalendarEmptyStateProps extends Pick<VisualProps, 'classifiedFields' | 'editing'> {
  scene: CalendarScene
}

export const CalendarEmptyState = ({ scene, classifiedFields, editing }: CalendarEmptyStateProps) => {
  // May be empty, in which case `dates[0]` is undefined and no button is drawn. A missing measure
  // hides nothing: the label then names the row count.
  const dates = classifiedFields.filter(({ kind }) => kind === 'date')
  const measure = classifiedFields.find(({ kind }) => kind === 'measure')
  return (
    <div className="h-full overflow-y-auto">
      <EmptyState
        picture={<Preview scene={scene} />}
        title="Track Daily Activity & Streaks"
        actions={
          editing &&
          dates[0] && (
            <>
              <Button variant="primary" icon={Sparkles} onClick={editing.onAutoBuild}>
                Auto-Build: {dates[0].name} × {measure?.name ?? 'Row Count'}
              </Button>
              <div className="mt-1 flex w-full flex-wrap justify-center gap-1.5">
                {dates.slice(0, 4).map((field) => (
                  <Button
                    key={field.name}
                    size="small"
                    pill
                    icon={Calendar}
                    onClick={() => editing.onQuickAddField(field)}
                  >
                    {field.name}
                  </Button>
                ))}
              </div>
            </>
          )
        }
      >
        Drop any Date column onto the <b className="font-semibold">Date</b> shelf to visualize daily
        intensity, streaks, and seasonality across the year. Adding a Measure is optional — defaults to daily
        row count.
      </EmptyState>
    </div>
  )
}
