/*
 * Describes the scorecard as a visual: its label, its lazily loaded view and style panel, and the
 * settings it begins with. A blank one starts in multi-metric mode without metrics, while
 * `findMetrics` builds a config from the classified fields, both for a starter and for `adapt`.
 * The two predicates tell whether given settings make a scorecard with metrics of its own.
 */
import { Target } from 'lucide-react'
import { lazyPart } from '@/frontend/common/lazyPart'
import type { Visual, VisualStarter } from '@/frontend/insights/visuals/visual'
import type { VisualSettings } from '@/frontend/insights/visuals/visualPatch'
import {
  DEFAULT_SCORECARD_CONFIG,
  normalizeScorecardConfig,
} from '@/shared/insights/scorecard/normalizeScorecardConfig'
import {
  buildStarterScorecardConfig,
  STARTER_PERSPECTIVES,
} from '@/shared/insights/starters/buildStarterScorecardConfig'

/** Its metrics have sources of their own, so it needs no rows. */
export const isMultiMetricScorecard = ({ visualType, scorecardConfig }: VisualSettings): boolean =>
  visualType === 'scorecard' && scorecardConfig?.mode === 'multi_metric'

/**
 * Stricter than `isMultiMetricScorecard`, as an empty or absent list of metrics gives false.
 */
export const hasOwnMetrics = (settings: VisualSettings): boolean =>
  isMultiMetricScorecard(settings) && Boolean(settings.scorecardConfig?.metrics?.length)

const findMetrics: VisualStarter['fromFirstRows'] = ({ scorecardConfig }, { classifiedFields }) => ({
  scorecardConfig: buildStarterScorecardConfig(classifiedFields, scorecardConfig),
})

export const SCORECARD_VISUAL: Visual = {
  label: 'Scorecard',
  icon: Target,
  tone: 'accent',
  View: lazyPart(() => import('./ScorecardVisual'), 'ScorecardVisual'),
  Style: lazyPart(() => import('./ScorecardStyle'), 'ScorecardStyle'),
  styleHeading: 'Scorecard Style',
  adapt: findMetrics,
  starter: {
    blankName: 'Untitled Scorecard',
    nameSuffix: 'Scorecard',
    // The defaults are spread first, so that the mode, metrics and perspectives below replace
    // theirs.
    blank: () => ({
      scorecardConfig: normalizeScorecardConfig({
        ...DEFAULT_SCORECARD_CONFIG,
        mode: 'multi_metric',
        metrics: [],
        perspectives: STARTER_PERSPECTIVES,
      }),
    }),
    fromFirstRows: findMetrics,
  },
}
