/*
 * Evaluates a scorecard and shows it in a view that suits the size of its tile. useScorecard
 * normalizes the config, filters the rows and computes the result in steps; until there is one,
 * nothing is drawn. Scorecard then measures its box, picks a tier and hands one view object to the
 * chosen component. Through its ref it also offers the pictures, notes and tables for exports,
 * built from the same result.
 */
import { Target } from 'lucide-react'
import { useCallback, useImperativeHandle, useMemo } from 'react'
import { useSteps } from '@/frontend/common/useSteps'
import { ViewLoading } from '@/frontend/common/ViewLoading'
import { useChartTheme } from '@/frontend/insights/charts/theme/useChartTheme'
import { OWN_MOTION, useEntrance } from '@/frontend/insights/motion/entrance'
import { rasterizeSvgToPngDataUrl } from '@/frontend/insights/visuals/rasterizeSvg'
import { useSizeTier } from '@/frontend/insights/visuals/useSizeTier'
import type { ScorecardHost, VisualProps } from '@/frontend/insights/visuals/visual'
import { EmptyState } from '@/frontend/ui/EmptyState'
import { filterRows } from '@/shared/insights/engine/rows/filterRows'
import { buildScorecardInSteps } from '@/shared/insights/engine/scorecard/buildScorecardResult'
import type { ScorecardResult } from '@/shared/insights/engine/scorecard/scorecardResult'
import { buildScorecardExecutionPlan } from '@/shared/insights/engine/scorecard/sourcePlan'
import { listGaps } from '@/shared/insights/engine/scorecard/statusTexts'
import { normalizeScorecardConfig } from '@/shared/insights/scorecard/normalizeScorecardConfig'
import type { ScorecardConfig } from '@/shared/insights/scorecard/scorecardConfig'
import { buildNarrowScorecardSvg } from './export/narrowScorecardSvg'
import { buildScorecardSvgMarkup } from './export/scorecardSvg'
import { buildScorecardFlatExportDataset, buildScorecardSummaryTable } from './export/scorecardTables'
import { type ScorecardView, useBrowsing } from './scorecardView'
import { EmptyTile, EmptyView } from './views/EmptyViews'
import { FullView } from './views/FullView'
import { MediumView, SmallView } from './views/TileViews'

const TIERS = { medium: 400, wide: 680 }
/**
 * Compared with the measured width of the tile, as is LEAST_SMALL. A width of 0 sets neither flag.
 */
const WIDE_MATRIX = 760
/** Here a health ring has no room beside its words, unless both are smaller. */
const LEAST_SMALL = 212
/**
 * Caps the height that is asked of a tile. With a header, 5 metrics and 2 perspectives the matrix
 * needs 65 + 28 + 215 + 60 = 368, so a tile of 350 is cut. With 10 metrics it would need 583, but
 * a tile of 420 already counts as tall enough.
 */
const TALL_TILE = 420
/**
 * One shared object, so that its sources stay the same between renders. A new one each time would
 * change the dependencies of evaluate and start the work again.
 */
const NO_HOST: ScorecardHost = { sources: {} }
/**
 * The wide and the full tier share a component; a wide tile differs in that its density is
 * compact.
 */
const VIEWS = { small: SmallView, medium: MediumView, wide: FullView, full: FullView }

/** The height in which a tile shows its whole matrix. */
const measureMatrix = ({ totalMetrics, perspectives }: ScorecardResult, config: ScorecardConfig): number =>
  (config.showHealthHeader ? 65 : 0) +
  28 +
  totalMetrics * 43 +
  (config.showPerspectives ? perspectives.length * 30 : 0)

const useScorecard = ({ settings, rows, filters, crossFiltering, scorecard = NO_HOST }: VisualProps) => {
  const { sources: resolvedSources, rowsTruncated, isLoading } = scorecard
  const crossFilters = crossFiltering?.crossFilters
  const config = useMemo(() => normalizeScorecardConfig(settings.scorecardConfig), [settings.scorecardConfig])
  const preFilteredRows = useMemo(() => filterRows(rows, filters), [rows, filters])
  // Gets a new identity only when an input changes, so a mere re-render gives useSteps nothing new
  // to evaluate.
  const evaluate = useCallback(
    () =>
      buildScorecardInSteps({ rows, rowsTruncated, preFilteredRows, crossFilters, config, resolvedSources }),
    [rows, rowsTruncated, preFilteredRows, crossFilters, config, resolvedSources],
  )
  const result = useSteps(evaluate)
  // While a source loads for the first time, a health score without it would be wrong.
  const isAwaited =
    isLoading &&
    buildScorecardExecutionPlan(config, resolvedSources, crossFilters).some(
      ({ jobKey }) => !resolvedSources[jobKey],
    )
  return { config, result, isAwaited }
}

/** Metrics against their targets, under one health score. */
export const ScorecardVisual = (props: VisualProps) => {
  // Split from Scorecard because hooks can't follow an early return: there, a result is certain.
  const { result, ...evaluated } = useScorecard(props)
  return result && <Scorecard {...props} {...evaluated} result={result} />
}

interface ScorecardProps extends VisualProps {
  config: ScorecardConfig
  result: ScorecardResult
  isAwaited: boolean | undefined
}

/** In the view that suits its room. */
const Scorecard = ({ config, result, isAwaited, ...props }: ScorecardProps) => {
  const { compactTile, classifiedFields, motion = OWN_MOTION, scorecard: host = NO_HOST } = props
  const title = props.title.trim() || 'Executive Scorecard'
  const theme = useChartTheme()
  const { ref: box, width, height, tier: widthTier } = useSizeTier(compactTile, TIERS)
  const entrance = useEntrance(motion)

  // Rebuilt when anything that a picture depends on changes, the width included, since the narrow
  // picture is drawn to it. Otherwise an export would show an outdated state.
  useImperativeHandle(props.ref, () => {
    const hasMetrics = result.totalMetrics > 0
    // Goes by the measured tier and not by tileTier, so that the fallback for presentations
    // doesn't alter the exported picture. The narrow picture takes no heading.
    const draw = (heading: string) =>
      widthTier === 'small' || widthTier === 'medium'
        ? buildNarrowScorecardSvg(result, theme, width)
        : buildScorecardSvgMarkup(result, theme, config, heading)
    return {
      getSvgMarkup: () => (hasMetrics ? draw(title).svgMarkup : null),
      // The heading is empty unless the caller passes one, whereas getSvgMarkup uses the title.
      getDataURL: (background = theme.workspaceBg, heading = '') =>
        hasMetrics ? rasterizeSvgToPngDataUrl(draw(heading), background) : null,
      getNotes: () => listGaps(result.flatMetrics),
      getSummaryTable: () =>
        hasMetrics
          ? {
              ...buildScorecardSummaryTable(result),
              title: `${title} — KPI Detail`,
              accentColor: theme.primaryAccent,
            }
          : null,
      // Unlike the pictures and the summary, this is built even when there are no metrics.
      getFlatExportDataset: () => buildScorecardFlatExportDataset(result),
    }
  }, [result, theme, config, title, widthTier, width])

  // Viewers of a presentation can't scroll, so a line for each metric shows them more.
  const isCut =
    config.layoutMode === 'matrix' &&
    height > 0 &&
    height < Math.min(measureMatrix(result, config), TALL_TILE)
  // Only a wide tile falls back to the medium view; a full one keeps its matrix even when it is
  // cut.
  const tileTier = widthTier === 'wide' && props.presentationMode && isCut ? 'medium' : widthTier
  const view: ScorecardView = {
    ...props,
    title,
    result,
    config,
    host,
    browsing: useBrowsing(result, config),
    tileTier,
    isNarrowMatrix: width > 0 && width < WIDE_MATRIX,
    isTiny: width > 0 && width < LEAST_SMALL,
    isCompactDensity: config.density === 'compact' || tileTier === 'wide',
    entrance,
  }
  const View = VIEWS[tileTier]
  // There were rows, but none passed the filters, as with 0 of 40. The user then reads that
  // nothing matches, and not that the scorecard is still empty.
  const isFilteredAway =
    result.mode === 'single_query' && result.filteredRowCount === 0 && result.totalRowCount > 0
  // The box stands outside the choice of content, so that it is measured in every state. Waiting
  // comes first, as a result may already exist without the source that still loads.
  return (
    <div ref={box} className="@container flex h-full min-h-0 flex-col">
      {isAwaited ? (
        <ViewLoading text="Loading Scorecard metrics…" />
      ) : result.totalMetrics > 0 ? (
        <View view={view} />
      ) : isFilteredAway ? (
        <EmptyState icon={Target} title="No matching rows" />
      ) : compactTile ? (
        <EmptyTile view={view} />
      ) : (
        <EmptyView view={view} hasFields={classifiedFields.length > 0} />
      )}
    </div>
  )
}
