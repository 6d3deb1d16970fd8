import { evaluateMetricMath, resolveScorecardThresholds } from '@/shared/insights/engine/scorecard/metricMath'
import type { ScorecardConfig } from '@/shared/insights/scorecard/scorecardConfig'
import { writeFormat, writeThresholds } from './buildMetric'
import type { MetricForm } from './metricForm'

/** What can be known without a query: from the insight's own rows, and from worksheet cells. */
export interface LiveValues {
  actual: number | null
  /** Undefined where it lies in rows that aren't here. */
  target: number | null | undefined
  prior: number | null
}

const STAND_IN = 100

const toCents = (value: number): number => Math.round(value * 100) / 100

/** How the metric would be judged. What isn't known is made up, so that the gauge always has something to show. */
export const previewMetric = (form: MetricForm, live: LiveValues, config: ScorecardConfig) => {
  const { polarity, priorKind, targetKind } = form
  const knownPrior = priorKind === 'static' ? form.staticPrior : live.prior
  const goal = previewGoal(form, live, knownPrior)
  const actual = live.actual ?? simulateActual(form, goal)
  const madeUpPrior = priorKind === 'none' ? null : toCents(actual * 0.91)
  const prior = knownPrior ?? (targetKind === 'prior_percent' ? STAND_IN : madeUpPrior)
  const thresholds = resolveScorecardThresholds(
    config.thresholdPreset,
    config.customThresholds,
    writeThresholds(form),
  )
  const figures = { ...goal, actual, prior, polarity }
  return {
    ...figures,
    ...evaluateMetricMath({ ...figures, thresholds }),
    actualIsSimulated: live.actual === null,
    format: writeFormat(form) ?? config.defaultFormat,
    unitSuffix: form.unitSuffix,
  }
}

interface Goal {
  target: number | null
  bandMin?: number | null
  bandMax?: number | null
}

const previewGoal = (form: MetricForm, live: LiveValues, prior: number | null): Goal => {
  const isBand = form.polarity === 'target_band'
  const around = (target: number | null, tolerance: number): Goal =>
    isBand && target !== null
      ? { target, bandMin: target * (1 - tolerance), bandMax: target * (1 + tolerance) }
      : { target }
  switch (form.targetKind) {
    case 'static': {
      const { bandMin, bandMax } = form
      if (!isBand) return { target: form.staticTarget }
      return bandMin === null || bandMax === null
        ? { target: null }
        : { target: (bandMin + bandMax) / 2, bandMin, bandMax }
    }
    case 'prior_percent':
      return around(
        (prior ?? STAND_IN) * (1 + (form.priorDeltaPct ?? 0) / 100),
        Math.abs(form.bandTolerancePct ?? 5) / 100,
      )
    case 'query_field':
    case 'worksheet_cell':
      return around(live.target === undefined ? STAND_IN : live.target, 0.1)
    default:
      return { target: null }
  }
}

const simulateActual = ({ polarity }: MetricForm, { target }: Goal): number => {
  if (target === null) return 103
  return toCents(target * { higher_better: 1.03, lower_better: 0.92, target_band: 1 }[polarity])
}
