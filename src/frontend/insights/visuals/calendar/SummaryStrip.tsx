/*
 * Shows four cards with the main figures of the calendar, two in a row or four where there is
 * room. The numbers come from the model's summary, mostly drawn through Figure, with short texts
 * beside them and fuller ones in the tooltips. Only the peak card acts: pointing at it or reaching
 * it by keyboard asks the parent for the spotlight, and a click runs the scene's choice of the
 * peak.
 */
import { Flame, TrendingUp } from 'lucide-react'
import type { ReactNode } from 'react'
import { Caption } from '@/frontend/ui/Caption'
import { cx } from '@/frontend/ui/cx'
import { plural } from '@/shared/counts'
import { formatCalendarNumber } from '@/shared/insights/engine/calendar/formatCalendarNumber'
import type { CalendarScene } from './calendarScene'
import { formatUtcShortDate } from './calendarTexts'
import { Figure } from './Figure'

const CARD = 'min-w-0 rounded-xl border px-3 py-2 text-left transition-colors'
const QUIET = 'border-line bg-subtle'
const ASIDE = 'truncate font-medium text-xs'

/** If room is short, the text beside the figure wraps to a hidden line. */
const Fact = ({ label, children }: { label: string; children: ReactNode }) => (
  <>
    <Caption>{label}</Caption>
    <span className="mt-0.5 flex h-lh flex-wrap items-baseline gap-x-1.5 overflow-hidden whitespace-nowrap font-semibold text-lg">
      {children}
    </span>
  </>
)

interface SummaryStripProps {
  scene: CalendarScene
  /**
   * Called with true to light up the peak day and with false to end that. The parent holds the
   * state, which comes back as scene.spotlight.
   */
  onSpotPeak: (isOn: boolean) => void
}

export const SummaryStrip = ({ scene, onSpotPeak }: SummaryStripProps) => {
  const { model } = scene
  const { activeDays, totalDays, peakDay, longestStreak, currentStreak, calendarDailyAverage } = model.summary
  // Without a peak day this passes false, so the card never asks for a spotlight on nothing.
  const spot = () => onSpotPeak(peakDay !== null)
  const unspot = () => onSpotPeak(false)
  // An addition to the tooltip of the average card, whose figure counts active days only. It is
  // left out when there is no average over all days.
  const overAllDays =
    calendarDailyAverage === null
      ? ''
      : ` (Full-period calendar avg: ${formatCalendarNumber(calendarDailyAverage, model, true)} / day)`
  // The peak card checks :focus-visible so that focus from a mouse click does not count as a
  // request for the spotlight; pointer entry covers the mouse. Its border follows scene.spotlight
  // rather than its own hover, so it also shows a peak spotlight that was set elsewhere.
  return (
    <div className="grid shrink-0 @xl:grid-cols-4 grid-cols-2 gap-2">
      <div className={cx(CARD, QUIET)}>
        <Fact label="Active Days">
          <span className="tabular-nums">
            <Figure scene={scene} of="activeDays" /> / {totalDays.toLocaleString()}
          </span>
          <span className={cx(ASIDE, 'text-mint-fg')}>{Math.round((activeDays / totalDays) * 100)}%</span>
        </Fact>
      </div>
      <button
        type="button"
        title={peakDay ? `Peak day: ${peakDay.date} — hover to spotlight` : 'No peak day yet'}
        className={cx(CARD, scene.spotlight === 'peak' ? 'border-accent bg-surface-hover' : QUIET)}
        onPointerEnter={spot}
        onPointerLeave={unspot}
        onFocus={({ target }) => target.matches(':focus-visible') && spot()}
        onBlur={unspot}
        onClick={scene.choose?.peak}
      >
        <Fact label="Peak Day">
          <Figure scene={scene} of="peak" />
          {peakDay && <span className={cx(ASIDE, 'text-muted')}>· {formatUtcShortDate(peakDay.date)}</span>}
        </Fact>
      </button>
      <div
        className={cx(CARD, QUIET)}
        title={
          longestStreak
            ? `Longest streak: ${longestStreak.startDate} – ${longestStreak.endDate} (Current: ${currentStreak?.days ?? 0}d)`
            : 'No consecutive active days'
        }
      >
        <Fact label="Longest Streak">
          <Flame className="self-center text-warm" />
          <span>
            <Figure scene={scene} of="streak" /> {plural(longestStreak?.days ?? 0, 'day')}
          </span>
        </Fact>
      </div>
      <div className={cx(CARD, QUIET)} title={`Average per active day${overAllDays}`}>
        <Fact label="Daily Avg">
          <TrendingUp className="self-center text-accent" />
          <Figure scene={scene} of="dailyAverage" />
          <span className={cx(ASIDE, 'text-muted')}>/ day</span>
        </Fact>
      </div>
    </div>
  )
}
