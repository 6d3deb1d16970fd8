/*
 * Lays out the calendar for tiles that aren't small: a header row, optional summary figures, a
 * scrolling stack of day grids and the legend. The size tier steers nearly everything, from the
 * control in the header to the number of weeks drawn. The layout keeps no state of its own: extent
 * changes, a new period and the peak spotlight go up through callbacks, and the parent's next
 * render brings them back as props. Only the scroll position is handled here, by an effect in the
 * grids.
 */
import { Flame, Maximize2 } from 'lucide-react'
import { type ReactNode, useLayoutEffect, useMemo, useRef } from 'react'
import { Button } from '@/frontend/ui/Button'
import { cx } from '@/frontend/ui/cx'
import { IconButton } from '@/frontend/ui/IconButton'
import { SegmentedControl } from '@/frontend/ui/SegmentedControl'
import { Truncate } from '@/frontend/ui/Truncate'
import { countOf } from '@/shared/counts'
import type { CalendarHeatmapResult } from '@/shared/insights/engine/calendar/calendarHeatmap'
import { type CalendarScene, EXPAND_HINT } from './calendarScene'
import { describeYear } from './calendarTexts'
import { Figure } from './Figure'
import { DayGrid } from './grid/DayGrid'
import { sliceTrailingWeeksGrid } from './grid/gridGeometry'
import { type Period, PeriodControl } from './PeriodControl'
import { SummaryStrip } from './SummaryStrip'

/** Older years are drawn on demand. */
const FIRST_YEARS = 5

const SPANS = [
  { value: '26w', label: '26w' },
  { value: '52w', label: '52w' },
] as const

/**
 * The rolling mode has to be tested first, as it names its period without looking at the year.
 * After that, a null year means that all years are stacked: 2023 gives "in 2023", null gives the
 * count of available years.
 */
const describePeriod = ({
  resolvedRangeMode,
  resolvedYear,
  availableYears,
}: CalendarHeatmapResult): string => {
  if (resolvedRangeMode === 'rolling_12m') return 'Last 12 Months'
  return resolvedYear === null ? `across ${countOf(availableYears.length, 'Year')}` : `in ${resolvedYear}`
}

/**
 * The active days and the streak are added only in the wide tier, since the full tier has a
 * summary strip for them. With `sharesRow`, a period control stands in the same row, and they give
 * way to it when the container is narrow.
 */
const Headline = ({ scene, sharesRow }: { scene: CalendarScene; sharesRow: boolean }) => {
  const { model, tileTier, config } = scene
  const { totalDays, longestStreak } = model.summary
  const isFull = tileTier === 'full'
  return (
    <div
      className={cx(
        'flex min-w-0 grow items-baseline gap-1.5 whitespace-nowrap text-muted',
        !isFull && 'basis-0 text-sm',
      )}
    >
      <strong
        className={cx('font-bold text-strong tracking-tight', isFull ? 'text-[16px]' : 'text-[13.5px]')}
      >
        <Figure scene={scene} of="total" />
      </strong>
      <Truncate className={cx('font-medium text-secondary', isFull && 'text-lg')}>
        {model.measureLabel}
      </Truncate>
      ·<Truncate>{describePeriod(model)}</Truncate>
      {tileTier === 'wide' && config.showSummaryStats && model.grids.length > 0 && (
        <span className={cx('flex items-baseline gap-1.5', sharesRow && '@max-3xl:hidden')}>
          ·
          <span className="tabular-nums">
            <Figure scene={scene} of="activeDaysPlain" />/{totalDays} active
          </span>
          {longestStreak && (
            <span className="flex items-baseline gap-1">
              <Flame className="size-3 self-center text-warm" />
              <b className="font-semibold text-strong">
                <Figure scene={scene} of="streak" />d
              </b>
              streak
            </span>
          )}
        </span>
      )}
    </div>
  )
}

/** How much of the range is drawn. The parent keeps this, as a narrow tile replaces this layout. */
interface CalendarExtent {
  /**
   * Read in the medium tier alone, where false means 26 weeks and true the whole grid.
   */
  mediumFullSpan: boolean
  /**
   * Has no effect while the medium tier shows half a year, as that view is cut from a single grid.
   */
  showAllOlderYears: boolean
}

const Grids = ({ scene, extent, onExtent }: Pick<CalendarLayoutProps, 'scene' | 'extent' | 'onExtent'>) => {
  const { model, tileTier } = scene
  const { mediumFullSpan, showAllOlderYears } = extent
  const isHalfYear = tileTier === 'medium' && !mediumFullSpan
  // Half a year is cut from the first grid alone. Otherwise up to five grids are drawn until the
  // user asks for the rest: of seven, five are shown and the button offers two more.
  const visibleGrids = useMemo(() => {
    if (isHalfYear) return model.grids.slice(0, 1).map((grid) => sliceTrailingWeeksGrid(grid, 26))
    return showAllOlderYears ? model.grids : model.grids.slice(0, FIRST_YEARS)
  }, [model, isHalfYear, showAllOlderYears])
  const scroller = useRef<HTMLDivElement>(null)
  // Joins what decides the visible period into one string, such as "true year 2024", to serve as
  // the effect's dependency. The view jumps to the right end only when that string changes, so a
  // redraw for a hover or a selection leaves the user's scroll position alone. A layout effect
  // scrolls before the browser paints.
  const span = `${isHalfYear} ${model.resolvedRangeMode} ${model.resolvedYear}`
  useLayoutEffect(() => {
    // Where a year is wider than its room, its newest days matter most.
    if (span) scroller.current?.scrollTo({ left: scroller.current.scrollWidth })
  }, [span])
  // Zero for half a year, or the button for older years would turn up beneath it.
  const hiddenCount = isHalfYear ? 0 : model.grids.length - visibleGrids.length

  // A date field is set but no grid came out of the rows. This return has to stay below the hooks
  // above, which must run on each render in the same order.
  if (visibleGrids.length === 0) {
    return (
      <p className="grid h-36 min-h-0 place-items-center rounded-xl border border-hairline border-dashed px-4 text-center text-muted">
        <span>
          No valid dates found in <b className="font-semibold text-secondary">{model.dateField}</b> for the
          active filters.
        </span>
      </p>
    )
  }
  // A single grid outside the full tier may stretch to the height of the tile. Several grids keep
  // their own height and scroll instead.
  const isAloneInTile = visibleGrids.length === 1 && tileTier !== 'full'
  // Each section's key includes the entrance's epoch, so a new epoch mounts the grids afresh
  // rather than updating them in place.
  return (
    <div
      ref={scroller}
      className={cx(
        'flex flex-col overflow-auto',
        tileTier === 'wide' ? 'gap-2' : 'gap-4',
        tileTier === 'full' ? 'min-h-20 @max-xl:shrink-0' : 'min-h-0 flex-1',
      )}
    >
      {visibleGrids.map((grid, gridIndex) => (
        <section
          key={`${grid.key} ${scene.entrance?.epoch}`}
          className={cx(
            'flex flex-col gap-1',
            isAloneInTile ? 'min-h-0 flex-1 justify-center' : 'shrink-0',
            tileTier === 'medium' && !isHalfYear && 'min-w-160',
            tileTier === 'full' && 'min-w-140',
          )}
        >
          {visibleGrids.length > 1 && (
            <h3 className="flex items-baseline gap-2 text-muted text-xs tabular-nums">
              <b className="font-bold text-sm text-strong">{grid.label}</b>
              {describeYear(grid, model)}
            </h3>
          )}
          <DayGrid scene={scene} grid={grid} gridIndex={gridIndex} fillsHeight={isAloneInTile} />
        </section>
      ))}
      {hiddenCount > 0 && (
        <Button
          size="small"
          className="self-center"
          onClick={() => onExtent({ ...extent, showAllOlderYears: true })}
        >
          Show older years ({hiddenCount} more)
        </Button>
      )}
    </div>
  )
}

interface CalendarLayoutProps {
  scene: CalendarScene
  extent: CalendarExtent
  /**
   * Takes the whole extent, not a part of it, so callers spread the current one and replace a
   * single member.
   */
  onExtent: (extent: CalendarExtent) => void
  /** The calendar has a frame of its own. */
  isFramed: boolean
  /** Absent: the user can't change the period. */
  onChoosePeriod?: (period: Period) => void
  /**
   * Called with true to put the peak day in the spotlight and with false to take it out.
   */
  onSpotPeak: (isOn: boolean) => void
  /**
   * Comes ready made from the parent, which holds the pinned and hovered levels that it needs.
   */
  legend: ReactNode
}

/** Headline, figures, grids and legend: the calendar wherever it has room for half a year or more. */
export const CalendarLayout = ({
  scene,
  extent,
  onExtent,
  isFramed,
  onChoosePeriod,
  onSpotPeak,
  legend,
}: CalendarLayoutProps) => {
  const { model, config, tileTier, onRequestExpand } = scene
  // Without grids, the strip and the legend are left out, while the headline and the notice in
  // place of the grids remain.
  const hasDays = model.grids.length > 0
  const isFull = tileTier === 'full'
  // In the medium tier the switch for 26 or 52 weeks takes the place of the period control, even
  // where the period may be changed.
  return (
    <div className={cx('flex h-full', isFramed && '@xl:p-4 p-2')}>
      <div
        className={cx(
          'flex w-full flex-col',
          isFull ? 'm-auto max-h-full gap-4 overflow-y-auto @xl:p-5 p-3' : 'gap-1.5 px-4 pt-1 pb-2.5',
          isFull && (isFramed ? 'max-w-5xl' : 'max-w-6xl'),
          isFramed && 'rounded-2xl border border-line bg-surface shadow-card',
        )}
      >
        <header className={cx('flex shrink-0 items-center gap-2', isFull ? 'flex-wrap' : 'min-h-6')}>
          <Headline scene={scene} sharesRow={onChoosePeriod !== undefined} />
          {tileTier === 'medium' ? (
            <SegmentedControl
              aria-label="Weeks shown"
              size="small"
              options={SPANS}
              value={extent.mediumFullSpan ? '52w' : '26w'}
              onChange={(span) => onExtent({ ...extent, mediumFullSpan: span === '52w' })}
            />
          ) : (
            onChoosePeriod && <PeriodControl model={model} onChoose={onChoosePeriod} />
          )}
          {onRequestExpand &&
            (tileTier === 'medium' ? (
              <Button
                variant="soft"
                size="small"
                icon={Maximize2}
                iconWhen="cramped"
                title={EXPAND_HINT}
                onClick={onRequestExpand}
              >
                Expand
              </Button>
            ) : (
              <IconButton size="small" icon={Maximize2} label={EXPAND_HINT} onClick={onRequestExpand} />
            ))}
        </header>
        {isFull && config.showSummaryStats && hasDays && (
          <SummaryStrip scene={scene} onSpotPeak={onSpotPeak} />
        )}
        <Grids scene={scene} extent={extent} onExtent={onExtent} />
        {config.showLegend && hasDays && (
          <div className={cx('shrink-0', isFull && 'border-line border-t pt-3')}>{legend}</div>
        )}
      </div>
    </div>
  )
}
