import { resolveTileBackgroundUrl } from '@/frontend/appearance/backgroundImages'
import { getInsightVisualBadge } from '@/frontend/insights/insightVisuals'
import { VisualSilhouette } from '@/frontend/insights/VisualSilhouette'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import type { VisualType } from '@/shared/insights/visualType'

/** Another version of the program may have saved a kind that this one doesn't know. */
export const formatInsightBadge = (visualType: VisualType) =>
  getInsightVisualBadge(visualType) ?? { label: 'Insight', tone: 'neutral' as const }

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
