/*
 * Shows the metric being edited as a small card that follows the form: perspective, weight, name,
 * status, figures and gauge. The figures come from the editor's preview result. Typing a trial
 * actual puts a recalculated result in its place for the whole card, while the form and the stored
 * metric stay untouched. Clearing the trial brings the editor's own result back.
 */
import { useState } from 'react'
import { ScorecardBulletGauge } from '@/frontend/insights/visuals/scorecard/parts/ScorecardBulletGauge'
import { MetricPill } from '@/frontend/insights/visuals/scorecard/parts/StatusPill'
import { getStatusTokens } from '@/frontend/insights/visuals/scorecard/parts/statusTokens'
import { Button } from '@/frontend/ui/Button'
import { Caption } from '@/frontend/ui/Caption'
import { NumberField } from '@/frontend/ui/NumberField'
import { Pill } from '@/frontend/ui/Pill'
import { Truncate } from '@/frontend/ui/Truncate'
import {
  formatScorecardNumber,
  formatTargetDisplay,
} from '@/shared/insights/engine/scorecard/scorecardNumbers'
import type { ScorecardMetricResult } from '@/shared/insights/engine/scorecard/scorecardResult'
import { formatPercentage } from '@/shared/insights/numbers/formatExportNumber'
import { writeNumber } from '@/shared/typedValues'
import type { EditorProps } from './formParts'
import { tryActual } from './livePreview'

/** The metric as the scorecard would show it. An actual typed here is only tried out. */
export const PreviewCard = ({ editor: { form, preview, context } }: EditorProps) => {
  // Null means no trial. Zero is a real trial value, hence the comparisons with null instead of
  // truthiness checks.
  const [previewActualOverride, setPreviewActualOverride] = useState<number | null>(null)
  // Derived on every render, so a trial actual keeps being judged against the latest preview while
  // the form changes. Without a preview there is nothing to try it on, and shown stays empty.
  const shown =
    preview && previewActualOverride !== null
      ? tryActual(preview, previewActualOverride, context.config)
      : preview
  // Stays undefined for a metric without a perspective or with an id that is not in the config;
  // the pill then reads 'General'.
  const perspective = context.config.perspectives?.find(({ id }) => id === form.perspectiveId)
  // The pill also appears for a metric without an actual if it has an error, so that a failure is
  // visible. The placeholder cuts floating-point noise: 0.1 + 0.2 gives 0.30000000000000004, and
  // twelve significant digits turn that into 0.3.
  return (
    <section aria-label="Live Bullet Preview" className="flex flex-col gap-1.5">
      <div className="flex items-center gap-1.5">
        <Caption className="flex-1">Live Bullet Preview</Caption>
        <Pill tone="sky">{perspective?.name ?? 'General'}</Pill>
        <Pill tone="neutral" className="shrink-0">
          {form.weight === 0 ? '0× Info' : `${form.weight}×`}
        </Pill>
      </div>
      <div className="flex flex-col gap-1 rounded-xl border border-line bg-surface px-3 py-2 shadow-low">
        <div className="flex items-center gap-3">
          <Truncate className="flex-1 font-medium text-secondary">
            {form.name.trim() || 'Untitled Metric'}
          </Truncate>
          {shown && (shown.actual !== null || shown.error) && <MetricPill metric={shown} />}
        </div>
        {shown ? <Figures metric={shown} /> : <b className="font-semibold text-strong text-xl">—</b>}
        <div className="mt-1 flex items-center gap-1.5 border-hairline border-t border-dashed pt-2 text-muted text-sm">
          <span className="flex-1">
            {shown?.actual == null ? 'Test preview actual:' : 'Override preview actual:'}
          </span>
          {previewActualOverride !== null && (
            <Button variant="muted" size="small" onClick={() => setPreviewActualOverride(null)}>
              Reset
            </Button>
          )}
          <NumberField
            optional
            aria-label="Test preview actual value"
            className="w-36"
            placeholder={shown?.actual == null ? '' : writeNumber(Number(shown.actual.toPrecision(12)))}
            value={previewActualOverride}
            onChange={setPreviewActualOverride}
          />
        </div>
      </div>
    </section>
  )
}

const Figures = ({ metric }: { metric: ScorecardMetricResult }) => {
  // A null target, attainment or change is a normal case: the target reads 'No target', the other
  // two are left out. Attainment is rounded to whole percent, so 97.6 shows as 98%. A change of 0
  // gets the upward arrow. Arrow and color are independent: the color follows priorTrendFavorable,
  // so a rise can be red, and anything but an explicit false is green.
  const { actual, target, format, unitSuffix, status, attainmentPct, deltaVsPriorPct: change } = metric
  return (
    <>
      <p className="flex flex-wrap items-baseline gap-x-2 text-sm tabular-nums">
        <b className="font-semibold text-strong text-xl">
          {formatScorecardNumber(actual, format, unitSuffix, true)}
        </b>{' '}
        <span className="text-muted">
          vs {target === null ? 'No target' : formatTargetDisplay(metric, true)}
        </span>{' '}
        {attainmentPct !== null && (
          <b className="font-semibold" style={{ color: getStatusTokens(status).fg }}>
            {Math.round(attainmentPct)}%
          </b>
        )}{' '}
        {change !== null && (
          <span className={metric.priorTrendFavorable === false ? 'text-rose-fg' : 'text-mint-fg'}>
            {change >= 0 ? '▲ +' : '▼ '}
            {formatPercentage(change)}
          </span>
        )}
      </p>
      <ScorecardBulletGauge metric={metric} />
    </>
  )
}
