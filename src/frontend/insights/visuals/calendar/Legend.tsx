/*
 * Draws the colour scale as five buttons with a line of text beside it. Hovering a button reports
 * its level and leaving reports undefined, while a click pins the level or, on the pinned one,
 * releases it. The component stores none of this: the parent works out the spotlight and returns
 * it in the scene, and the text and the outline follow from there.
 */
import { cx } from '@/frontend/ui/cx'
import { Truncate } from '@/frontend/ui/Truncate'
import type { CalendarHeatmapResult } from '@/shared/insights/engine/calendar/calendarHeatmap'
import { formatCalendarNumber } from '@/shared/insights/engine/calendar/formatCalendarNumber'
import { type CalendarScene, colorOfDay } from './calendarScene'

const LEVELS = [0, 1, 2, 3, 4]

/**
 * Gives the range of values that a level covers. The set folds equal bounds into one, so 1 and 3
 * are joined by a dash while 4 and 4 give a single 4. A level without bounds gets its bare name.
 */
const describeLevel = (level: number, model: CalendarHeatmapResult): string => {
  if (level === 0) return 'Level 0 · No activity'
  const bound = model.levelBounds.find((bound) => bound.level === level)
  if (!bound) return `Level ${level}`
  const ends = [...new Set([bound.min, bound.max])].map((end) => formatCalendarNumber(end, model, true))
  return `Level ${level} · ${ends.join('–')}`
}

/**
 * Shown while no level is in the spotlight. The hint about clicking comes first, so skipped rows
 * are mentioned only where the calendar can't filter.
 */
const restingHint = ({ choose, model: { invalidDateCount } }: CalendarScene): string => {
  if (choose) return 'Click a day or month to filter'
  return invalidDateCount > 0
    ? `${invalidDateCount.toLocaleString()} rows without valid dates skipped`
    : 'Hover legend swatches to spotlight intensity levels'
}

interface LegendProps {
  scene: CalendarScene
  /**
   * Undefined means that nothing is pinned. Level 0 is a valid pin, so test against undefined and
   * not for truthiness.
   */
  pinnedBucket: number | undefined
  onPin: (level: number | undefined) => void
  onHover: (level: number | undefined) => void
}

/** The five colours. Each puts the days of its level in the spotlight. */
export const Legend = ({ scene, pinnedBucket, onPin, onHover }: LegendProps) => {
  const { model, ramp, config, spotlight } = scene
  // A spotlight on the peak day is no level, so it counts as none here. A pinned level still keeps
  // its text and outline during that time, though the grids then follow the peak.
  const activeBucketSpotlight = pinnedBucket ?? (spotlight === 'peak' ? undefined : spotlight)
  return (
    <div className="flex items-center gap-2 text-muted text-xs">
      {activeBucketSpotlight === undefined ? (
        <Truncate>{restingHint(scene)}</Truncate>
      ) : (
        <Truncate className="font-medium text-accent tabular-nums">
          {describeLevel(activeBucketSpotlight, model)}
          {pinnedBucket !== undefined && ' (pinned — click to clear)'}
        </Truncate>
      )}
      {model.hasNegativeValues && (
        <span className="flex shrink-0 items-center gap-1 rounded-full border border-line px-1.5 font-medium text-secondary">
          <span className="size-1.5 rounded-full" style={{ background: ramp.negativeLevels[2] }} />
          Negative days
        </span>
      )}
      <span className="ml-auto flex shrink-0 items-center">
        <span className="mr-1">Less</span>
        {LEVELS.map((level) => (
          <button
            key={level}
            type="button"
            aria-label={`Spotlight intensity level ${level}`}
            aria-pressed={level === pinnedBucket}
            className="grid h-4 w-4.5 place-items-center rounded-sm"
            onPointerEnter={() => onHover(level)}
            onPointerLeave={() => onHover(undefined)}
            onClick={() => onPin(level === pinnedBucket ? undefined : level)}
          >
            <span
              className={cx(
                'size-3 border',
                config.cellShape === 'circle' ? 'rounded-full' : 'rounded-[3px]',
                level === activeBucketSpotlight && 'outline-2 outline-accent outline-offset-1',
              )}
              style={{
                background: colorOfDay({ level }, ramp),
                borderColor: level === 0 ? ramp.emptyStroke : 'transparent',
              }}
            />
          </button>
        ))}
        <span className="ml-1">More</span>
      </span>
    </div>
  )
}
