/*
 * Lays out the workspace for one insight: header, fields pane, shelves and filters above the
 * canvas, and the picker for visuals. The draft comes in from outside and edits go to the store.
 * What siblings need from each other is held here: the canvas reports to the picker, hands its
 * export handle to the header and can open the header's source menu.
 */
import { useCallback, useRef, useState } from 'react'
import type { VisualExportHandle } from '@/frontend/insights/charts/visualExportHandle'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { useStreetBasemap } from '@/frontend/insights/useStreetBasemap'
import type { VisualReport } from '@/frontend/insights/visuals/visual'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import { hasOwnRows } from '@/shared/insights/source/hasOwnRows'
import { InsightCanvas } from './canvas/InsightCanvas'
import { FieldsPane } from './fields/FieldsPane'
import { FilterBar } from './filters/FilterBar'
import { ShowMePicker } from './gallery/ShowMePicker'
import { StudioHeader } from './StudioHeader'
import { ScorecardDialogs } from './scorecard/ScorecardDialogs'
import { SCORECARD_TOOLS } from './scorecard/scorecardDialog'
import { ShelfDropZone } from './shelves/ShelfDropZone'
import { SourceMenu } from './source/SourceMenu'
import { useSourceDrop } from './useSourceDrop'
import { useStudioPanes } from './useStudioPanes'

/** Where rows become a picture. */
export const Studio = ({ draft }: { draft: InsightRecord }) => {
  const presentMode = useWorkbenchStore((state) => state.presentMode)
  const updateVisual = useInsightsStore((state) => state.updateVisual)
  // True once a dataset is loaded or if the source carries its own rows. Before that, the filter
  // bar is hidden and the shelves show for a scorecard only. Present mode hides the shelves in any
  // case, but keeps the filter bar if the draft has filters: with 2 it stays, with 0 it goes.
  const isBound = useInsightsStore(({ dataset }) => dataset !== null || hasOwnRows(draft.source))
  const { room, panes, togglePane } = useStudioPanes()
  const { tableDropHighlight, dropTarget } = useSourceDrop()
  // Kept here and not in the menu, since the canvas opens it too, through onBrowseSources.
  const [sourceMenuOpen, setSourceMenuOpen] = useState(false)
  // Filled by the visual through the canvas and read by the picker. It starts as an empty object,
  // so the picker can render before anything has been reported.
  const [report, setReport] = useState<VisualReport>({})
  const { streetBasemap, streetConsent } = useStreetBasemap()
  // The canvas attaches the visual to this ref and the header's export menu uses it. It is null
  // while no visual is mounted, for example during the first load.
  const exportHandle = useRef<VisualExportHandle>(null)
  // Keeps the same identity for as long as togglePane does, so the fields pane doesn't get a new
  // callback with each render of the studio.
  const closeFields = useCallback(() => togglePane('fields'), [togglePane])

  return (
    <section aria-label="Vuzuveru" className="@container relative flex h-full flex-col" {...dropTarget}>
      <StudioHeader draft={draft} panes={panes} onTogglePane={togglePane} exportHandle={exportHandle}>
        <SourceMenu source={draft.source} isOpen={sourceMenuOpen} onOpen={setSourceMenuOpen} />
      </StudioHeader>
      <div className="h-0.5 shrink-0 bg-linear-to-r from-accent to-warm" />
      <div ref={room} className="flex min-h-0 flex-1 overflow-x-auto">
        {panes.fields && <FieldsPane onClose={closeFields} />}
        <div className="@container flex min-w-44 flex-1 flex-col">
          {!presentMode && (isBound || draft.visualType === 'scorecard') && (
            <ShelfDropZone settings={draft} />
          )}
          {isBound && (!presentMode || draft.filters.length > 0) && <FilterBar filters={draft.filters} />}
          <div className="min-h-0 flex-1">
            <InsightCanvas
              ref={exportHandle}
              draft={draft}
              streetBasemap={streetBasemap}
              onReport={setReport}
              onBrowseSources={() => setSourceMenuOpen(true)}
            />
          </div>
        </div>
        {panes.showMe && (
          <ShowMePicker
            settings={draft}
            report={report}
            streetBasemap={streetBasemap}
            onChange={updateVisual}
            onOpenScorecardQueryBuilder={SCORECARD_TOOLS.onOpenQueryBuilder}
            onClose={() => togglePane('showMe')}
          />
        )}
      </div>
      <ScorecardDialogs draft={draft} />
      {streetConsent}
      {tableDropHighlight && (
        <div className="pointer-events-none absolute inset-2 grid place-content-center rounded-xl border-2 border-accent border-dashed bg-surface/80 font-semibold text-lg backdrop-blur-sm">
          Drop table or saved query to visualize in Vuzuveru
        </div>
      )}
    </section>
  )
}
