import { useInsightsStore } from '@/frontend/insights/insightsStore'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import { InsightCanvas } from './canvas/InsightCanvas'
import { ShowMePane } from './gallery/ShowMePane'
import { StudioHeader } from './StudioHeader'
import { useSourceDrop } from './useSourceDrop'
import { useStudioPanes } from './useStudioPanes'

/** Where rows become a picture. */
export const Studio = ({ draft }: { draft: InsightRecord }) => {
  const { panes, togglePane } = useStudioPanes()
  const { isOver, dropTarget } = useSourceDrop()
  const toggleShowMe = () => togglePane('showMe')
  const hasRows = useInsightsStore(({ dataset }) => dataset !== null && dataset.rows.length > 0)
  return (
    <section aria-label="Vuzuveru" className="@container relative flex h-full flex-col" {...dropTarget}>
      <StudioHeader draft={draft} showMe={hasRows && { isOpen: panes.showMe, toggle: toggleShowMe }} />
      <div className="h-0.5 shrink-0 bg-linear-to-r from-accent to-warm" />
      <div className="flex min-h-0 flex-1 @max-2xl:flex-col">
        <div className="min-h-0 min-w-0 flex-1">
          <InsightCanvas draft={draft} onReport={() => {}} />
        </div>
        {hasRows && panes.showMe && <ShowMePane draft={draft} onClose={toggleShowMe} />}
      </div>
      {isOver && (
        <div className="pointer-events-none absolute inset-2 grid place-content-center rounded-xl border-2 border-accent border-dashed bg-surface/80 font-semibold text-lg backdrop-blur-sm">
          Drop table or saved query to visualize in Vuzuveru
        </div>
      )}
    </section>
  )
}
