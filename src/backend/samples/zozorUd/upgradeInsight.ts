import type { FactoryInsight } from '@/backend/samples/kit/insights'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import { SAMPLE_INSIGHTS } from './sampleInsights'

const {
  kpiRevenue,
  kpiCustomers,
  revenueRootCause,
  commercialScorecard,
  executiveDashboard,
  rootCauseGeoDashboard,
} = SAMPLE_INSIGHTS

type Upgrade = Partial<InsightRecord> | undefined

/** A background of the kind "none" is the user's choice, and stays. */
const addBackground = ({ dashboardConfig }: InsightRecord, factory: FactoryInsight<'dashboard'>): Upgrade =>
  dashboardConfig?.background
    ? undefined
    : {
        dashboardConfig: {
          animateOnLoad: true,
          ...dashboardConfig,
          background: factory.dashboardConfig?.background,
        },
      }

/** True if all tiles are ours, and one of them is no longer made. Other tiles are the user's work. */
const hasEarlierTiles = ({ tiles = [] }: InsightRecord): boolean =>
  tiles.every(({ id }) => id.startsWith('sample-tile-')) &&
  tiles.some(({ id }) => !executiveDashboard.tiles?.some((tile) => tile.id === id))

const upgradeKpi = (stored: InsightRecord, { source, encoding, filters }: FactoryInsight): Upgrade =>
  stored.source.kind === 'saved_query' && !stored.encoding.kpiTrendDate
    ? { source, encoding, filters }
    : undefined

const upgradeTree = ({ decompConfig }: InsightRecord): Upgrade =>
  decompConfig?.expandedDimensions.length === 1 && decompConfig.activePath.length === 0
    ? {
        decompConfig: {
          ...decompConfig,
          ...(revenueRootCause.decompConfig && {
            expandedDimensions: revenueRootCause.decompConfig.expandedDimensions,
          }),
        },
      }
    : undefined

/** What changes in a factory insight that still has the shape an earlier version gave it. */
export const findUpgrade = (stored: InsightRecord): Upgrade => {
  switch (stored.id) {
    case executiveDashboard.id: {
      const { description, source, tiles } = executiveDashboard
      const background = addBackground(stored, executiveDashboard)
      return hasEarlierTiles(stored) ? { description, source, tiles, ...background } : background
    }
    case rootCauseGeoDashboard.id:
      return addBackground(stored, rootCauseGeoDashboard)
    case commercialScorecard.id:
      return stored.background ? undefined : { background: commercialScorecard.background }
    case kpiRevenue.id:
      return upgradeKpi(stored, kpiRevenue)
    case kpiCustomers.id:
      return upgradeKpi(stored, kpiCustomers)
    case revenueRootCause.id:
      return upgradeTree(stored)
  }
}
