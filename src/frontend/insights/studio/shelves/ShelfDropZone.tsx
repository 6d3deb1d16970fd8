/*
 * Lays out the shelves of the current visual type and, beside them, the buttons that act on the
 * visual as a whole. A scorecard with several metrics gets a ribbon in place of all this. The
 * settings come in as a prop, while the fields and the actions come from the insights store, so an
 * edit returns here as new settings.
 */
import { ArrowLeftRight, Eraser, Sparkles } from 'lucide-react'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { SCORECARD_TOOLS } from '@/frontend/insights/studio/scorecard/scorecardDialog'
import { isMultiMetricScorecard } from '@/frontend/insights/visuals/scorecard/scorecardType'
import type { StudioPatch, VisualSettings } from '@/frontend/insights/visuals/visualPatch'
import { Button } from '@/frontend/ui/Button'
import type { VisualType } from '@/shared/insights/visualType'
import { MetricsRibbon } from './MetricsRibbon'
import { Shelf } from './Shelf'
import { findFieldsInUse } from './shelfBindings'
import { swapScatterAxes } from './shelfGestures'
import { getShelvesForVisual } from './shelfLayouts'

/**
 * What the Swap button does for each visual type; a type without an entry gets no button.
 */
const SWAPS: Partial<Record<VisualType, (settings: VisualSettings) => StudioPatch | undefined>> = {
  bar: () => ({ visualType: 'horizontal_bar' }),
  horizontal_bar: () => ({ visualType: 'bar' }),
  stacked_bar: () => ({ visualType: 'horizontal_bar' }),
  // The type stays and the two axes trade fields. The patch is undefined unless both hold one, and
  // the click then does nothing.
  scatter: ({ encoding }) => swapScatterAxes(encoding),
}

/** The shelves of the visual, and what acts on all of them. */
export const ShelfDropZone = ({ settings }: { settings: VisualSettings }) => {
  const fields = useInsightsStore((state) => state.classifiedFields)
  const updateVisual = useInsightsStore((state) => state.updateVisual)
  const clearShelves = useInsightsStore((state) => state.clearShelves)
  // This return has to stay below the store hooks, since React needs the same hooks to run on each
  // render.
  if (isMultiMetricScorecard(settings)) return <MetricsRibbon config={settings.scorecardConfig} />

  const { visualType } = settings
  const shelves = getShelvesForVisual(visualType)
  const swap = SWAPS[visualType]
  const handleSwapAxes = () => {
    const patch = swap?.(settings)
    if (patch) updateVisual(patch)
  }
  // `as const` keeps the literal types, which would otherwise widen to `string` before the object
  // is spread into the buttons.
  const action = { variant: 'muted', size: 'small', iconWhen: 'cramped', className: 'my-0.75' } as const
  return (
    <section aria-label="Shelves" className="flex shrink-0 gap-1.5 border-line border-b py-2 pr-1.5 pl-3">
      <div className="grid min-w-0 flex-1 grid-cols-[auto_1fr_auto_1fr] content-start gap-x-2 gap-y-1.5 @max-lg:gap-y-1">
        {shelves.map((shelf) => (
          <Shelf key={shelf.id} shelf={shelf} shelves={shelves} settings={settings} fields={fields} />
        ))}
      </div>
      <div className="flex flex-col gap-1.5 @max-lg:gap-1">
        {visualType === 'scorecard' && (
          <Button
            {...action}
            icon={Sparkles}
            title="Open 5-Dialect Guided Scorecard SQL Builder"
            onClick={SCORECARD_TOOLS.onOpenQueryBuilder}
          >
            SQL Helper
          </Button>
        )}
        {swap && (
          <Button
            {...action}
            icon={ArrowLeftRight}
            title="Swap axes / bar orientation"
            onClick={handleSwapAxes}
          >
            Swap
          </Button>
        )}
        <Button
          {...action}
          icon={Eraser}
          title="Clear all shelves"
          disabled={findFieldsInUse(settings).length === 0}
          onClick={clearShelves}
        >
          Clear
        </Button>
      </div>
    </section>
  )
}
