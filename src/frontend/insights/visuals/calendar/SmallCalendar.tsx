/*
 * Draws the calendar for a narrow tile: a header with figures, a grid of recent weeks and a
 * footer. Everything comes from the scene, and without onRequestExpand both ways to the large view
 * disappear. The key of DayGrid holds the entrance epoch, so a new epoch makes React mount the
 * grid afresh instead of updating it.
 */
import { Flame, Maximize2 } from 'lucide-react'
import { useMemo } from 'react'
import { Button } from '@/frontend/ui/Button'
import { IconButton } from '@/frontend/ui/IconButton'
import { Truncate } from '@/frontend/ui/Truncate'
import { type CalendarScene, EXPAND_HINT } from './calendarScene'
import { Figure } from './Figure'
import { DayGrid } from './grid/DayGrid'
import { sliceTrailingWeeksGrid } from './grid/gridGeometry'

/** For a tile too narrow for a year: the total, and the last twelve weeks. */
export const SmallCalendar = ({ scene }: { scene: CalendarScene }) => {
  const { model, onRequestExpand } = scene
  // The summary is that of the model's whole range. It is not worked out again for the weeks that
  // the grid shows.
  const { measureLabel, summary, grids } = model
  // The first grid is the newest one. With no grids this stays undefined, and the message about
  // missing dates takes the place of the grid. The memo keeps one grid object until grids changes,
  // so other renders do not cut it again.
  const grid = useMemo(() => grids[0] && sliceTrailingWeeksGrid(grids[0], 12), [grids])
  return (
    <div className="flex h-full flex-col gap-1.5 px-4 pt-1 pb-2">
      <header className="flex items-start gap-1">
        <div className="min-w-0 flex-1">
          <Truncate className="font-bold @max-[240px]:text-lg text-xl tracking-tight">
            <Figure scene={scene} of="totalInTile" />
          </Truncate>
          <Truncate className="text-muted text-xs">
            {measureLabel} · {summary.activeDays}d active
          </Truncate>
        </div>
        {summary.longestStreak && (
          <span className="@max-[240px]:hidden mt-0.5 flex h-5 items-center rounded-full bg-amber px-1.5 font-semibold text-amber-fg text-xs">
            <Flame className="mr-0.5 size-3 text-warm" />
            <Figure scene={scene} of="streak" />d
          </span>
        )}
        {onRequestExpand && (
          <IconButton size="small" icon={Maximize2} label={EXPAND_HINT} onClick={onRequestExpand} />
        )}
      </header>
      {grid ? (
        <DayGrid
          key={`${grid.key} ${scene.entrance?.epoch}`}
          scene={scene}
          grid={grid}
          gridIndex={0}
          fillsHeight
        />
      ) : (
        <p className="m-auto text-muted text-sm">No dates in range</p>
      )}
      <footer className="flex h-6 shrink-0 items-center justify-between text-muted text-xs">
        <span className="@max-[240px]:hidden">Last 12 weeks</span>
        {onRequestExpand && (
          <Button variant="soft" size="small" className="@max-[240px]:flex-1" onClick={onRequestExpand}>
            View full year ↗
          </Button>
        )}
      </footer>
    </div>
  )
}
