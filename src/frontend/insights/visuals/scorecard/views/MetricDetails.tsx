/*
 * Draws the panel with one metric's details: an error if there is one, then either the facts with
 * a row of actions or the editor for owner and note. A saved check-in is turned into a partial
 * config by `withCheckIn` and sent to `onChange`. The panel keeps no copy of it, so the new note
 * shows once the metric comes back with it. The remaining actions go to the host with the metric
 * or its definition.
 */
import { ArrowUpRight, Code, MessageSquare, Pencil, RefreshCw, User } from 'lucide-react'
import { useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { enter } from '@/frontend/insights/motion/entrance'
import { InlineNoteEditor } from '@/frontend/insights/visuals/scorecard/parts/InlineNoteEditor'
import { PriorChange } from '@/frontend/insights/visuals/scorecard/parts/metricFacts'
import { type MetricProps, withCheckIn } from '@/frontend/insights/visuals/scorecard/scorecardView'
import { Button } from '@/frontend/ui/Button'
import { Callout } from '@/frontend/ui/Callout'
import { cx } from '@/frontend/ui/cx'
import {
  formatScorecardNumber,
  formatTargetDisplay,
} from '@/shared/insights/engine/scorecard/scorecardNumbers'
import type { ScorecardMetricResult } from '@/shared/insights/engine/scorecard/scorecardResult'
import { formatPolarityLabel, getDrillActionLabel } from '@/shared/insights/engine/scorecard/statusTexts'
import { formatPercentage } from '@/shared/insights/numbers/formatExportNumber'

const Fact = ({ label, value }: { label: string; value: string }) => (
  <span>
    {label}: <b className="font-semibold text-strong tabular-nums">{value}</b>
  </span>
)

/**
 * Owner and source are left out when empty, but attainment and prior only when null, so a prior of
 * 0 still shows. A missing note gets a muted placeholder. `whitespace-pre-line` keeps the line
 * breaks within a note.
 */
const Facts = ({ metric }: { metric: ScorecardMetricResult }) => {
  const { note, owner, polarity, attainmentPct, prior, format, unitSuffix, weight, sourceLabel } = metric
  return (
    <>
      <p className={cx('wrap-anywhere flex gap-2 whitespace-pre-line', !note && 'text-muted italic')}>
        <MessageSquare className="mt-0.75 text-muted" />
        {note || 'No check-in note recorded yet.'}
      </p>
      <p className="wrap-anywhere flex flex-wrap gap-x-3.5 gap-y-1 text-muted text-sm">
        {owner && (
          <span className="flex items-center gap-1 font-semibold text-strong">
            <User className="text-muted" />
            {owner}
          </span>
        )}
        <span>{formatPolarityLabel(polarity)}</span>
        <Fact label="Target" value={formatTargetDisplay(metric)} />
        {attainmentPct !== null && <Fact label="Attainment" value={formatPercentage(attainmentPct)} />}
        {prior !== null && (
          <span className="flex items-center gap-1.5">
            <Fact label="Prior" value={formatScorecardNumber(prior, format, unitSuffix)} />
            <PriorChange metric={metric} />
          </span>
        )}
        <Fact label="Weight" value={`${weight}×`} />
        {sourceLabel && <Fact label="Source" value={sourceLabel} />}
      </p>
    </>
  )
}

/** What opens under a metric's row, or inside its card. */
export const MetricDetails = ({ view, metric, className }: MetricProps & { className: string }) => {
  const { config, tileTier, presentationMode, entrance, onChange } = view
  // Each may be absent, and its button with it. Presentation mode also hides the buttons for
  // editing and for the SQL, but leaves drilling and retrying. The button for owner and note needs
  // the 'full' tier as well.
  const { onDrillMetric, onRetrySource, onEditMetric, onViewSourceSql } = view.host
  // While true, the editor replaces the facts and their actions; an error above them stays.
  const [isEditing, setIsEditing] = useState(false)
  // Null while the editor is open, because the button is drawn only beside the facts.
  const noteButton = useRef<HTMLButtonElement>(null)
  // The configured metric behind this result, which is what `onEditMetric` takes. It is false
  // outside multi-metric mode and undefined when no id matches, and both hide the button.
  const definition = config.mode === 'multi_metric' && config.metrics?.find(({ id }) => id === metric.id)

  // With `hasLeft` the focus is left where it is. Otherwise it returns to the button that opened
  // the editor, since removing the focused field would drop the focus to the page and a keyboard
  // user would lose their place.
  const endEditing = (hasLeft: boolean) => {
    if (hasLeft) return setIsEditing(false)
    // Must render before the next line runs. An ordinary update would wait until the handler ends,
    // so `noteButton.current` would still be null and nothing would get the focus. The `?.` covers
    // a button that isn't drawn afterwards, as in presentation mode.
    flushSync(() => setIsEditing(false))
    noteButton.current?.focus()
  }
  return (
    <div
      style={enter(entrance && { ...entrance, delayMs: 0 }, 'drop', 200)}
      className={cx('flex flex-col gap-2 rounded-lg border border-line bg-subtle p-3', className)}
    >
      {metric.error && (
        <Callout
          kind="error"
          action={
            onRetrySource && (
              <Button size="small" icon={RefreshCw} onClick={() => onRetrySource()}>
                Retry
              </Button>
            )
          }
        >
          {metric.error}
        </Callout>
      )}
      {isEditing ? (
        <InlineNoteEditor
          metric={metric}
          onSave={(checkIn) => onChange({ scorecardConfig: withCheckIn(config, metric, checkIn) })}
          onEnd={endEditing}
        />
      ) : (
        <>
          <Facts metric={metric} />
          <div className="flex flex-wrap gap-1.5 pt-0.5 empty:hidden">
            {onDrillMetric && (
              <Button variant="soft" size="small" icon={ArrowUpRight} onClick={() => onDrillMetric(metric)}>
                {getDrillActionLabel(metric.drillTarget)}
              </Button>
            )}
            {tileTier === 'full' && !presentationMode && (
              <Button ref={noteButton} size="small" icon={MessageSquare} onClick={() => setIsEditing(true)}>
                {metric.note || metric.owner ? 'Edit Owner & Note' : 'Add Owner & Note'}
              </Button>
            )}
            {definition && onEditMetric && !presentationMode && (
              <Button size="small" icon={Pencil} onClick={() => onEditMetric(definition)}>
                Edit Metric
              </Button>
            )}
            {onViewSourceSql && !presentationMode && (
              <Button size="small" icon={Code} onClick={() => onViewSourceSql(metric)}>
                Source SQL
              </Button>
            )}
          </div>
        </>
      )}
    </div>
  )
}
