import { resolveTileBackgroundUrl } from '@/frontend/appearance/backgroundImages'
import type { Tone } from '@/frontend/ui/tone'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import type { VisualType } from '@/shared/insights/visualType'
import { VisualSilhouette } from './VisualSilhouette'

interface InsightBadge {
  label: string
  tone: Tone
}

const BADGES: Record<VisualType, InsightBadge> = {
  bar: { label: 'Bar', tone: 'sky' },
  horizontal_bar: { label: 'Bar', tone: 'sky' },
  stacked_bar: { label: 'Bar', tone: 'sky' },
  line: { label: 'Line', tone: 'sky' },
  area: { label: 'Area', tone: 'sky' },
  pie: { label: 'Pie', tone: 'sky' },
  donut: { label: 'Donut', tone: 'sky' },
  scatter: { label: 'Scatter', tone: 'sky' },
  kpi: { label: 'KPI', tone: 'mint' },
  pivot_grid: { label: 'Pivot', tone: 'mint' },
  geo_region: { label: 'Map', tone: 'warm' },
  geo_points: { label: 'Map', tone: 'warm' },
  decomp: { label: 'Decomp', tone: 'amber' },
  calendar: { label: 'Calendar', tone: 'mint' },
  scorecard: { label: 'Scorecard', tone: 'accent' },
  dashboard: { label: 'Board', tone: 'warm' },
}

/** Another version of the program may have saved a kind that this one doesn't know. */
export const formatInsightBadge = (visualType: VisualType): InsightBadge =>
  BADGES[visualType] ?? { label: 'Insight', tone: 'neutral' }

/** Behind the words of a tile, which is a `group`: a hint of its looks, for which no query runs. */
export const InsightTilePreviewGraphic = ({ insight }: { insight: InsightRecord }) => {
  const image = resolveTileBackgroundUrl(insight)
  return (
    <span className="pointer-events-none absolute inset-0 overflow-hidden rounded-[inherit]">
      {image && (
        <>
          <span
            style={{ backgroundImage: `url(${JSON.stringify(image)})` }}
            className="absolute inset-0 bg-center bg-cover opacity-20 transition-opacity duration-200 group-hover:opacity-30"
          />
          <span className="absolute inset-0 bg-linear-to-r from-18% from-subtle to-transparent" />
        </>
      )}
      <VisualSilhouette
        visualType={insight.visualType}
        className="absolute right-2 bottom-1 h-14 w-24 opacity-45 transition-opacity duration-200 group-hover:opacity-75"
      />
    </span>
  )
}
