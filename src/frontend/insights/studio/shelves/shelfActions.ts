/*
 * Runs gestures against the store. `changeShelves` takes the draft as it is at the moment of the
 * call, lets the gesture compute a patch, and applies that patch after `keepReadable` has adjusted
 * it. A gesture that returns undefined leaves the store untouched.
 */
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import type { DatePart } from '@/frontend/insights/studio/fields/dateParts'
import { openScorecardDialog } from '@/frontend/insights/studio/scorecard/scorecardDialog'
import { isMultiMetricScorecard } from '@/frontend/insights/visuals/scorecard/scorecardType'
import type { StudioPatch } from '@/frontend/insights/visuals/visualPatch'
import type { ClassifiedField } from '@/shared/insights/recognition/classifiedField'
import { autoBuild, placeField } from './placeField'
import type { ShelfContext } from './shelfBindings'
import { keepReadable } from './shelfGestures'

/** Applies a gesture to the current shelves, in one update. */
export const changeShelves = (gesture: (context: ShelfContext) => StudioPatch | undefined): void => {
  // `getState` reads the store outside rendering, so a handler made in an earlier render still
  // works on the latest draft.
  const { draft, classifiedFields, updateVisual } = useInsightsStore.getState()
  if (!draft) return
  const context = { settings: draft, fields: classifiedFields }
  const patch = gesture(context)
  // `keepReadable` needs the context from before the gesture, as it compares the chart before and
  // after.
  if (patch) updateVisual(keepReadable(patch, context))
}

export const handleAutoPlaceField = (field: ClassifiedField, part?: DatePart): void =>
  changeShelves(({ settings }) => {
    // This kind of scorecard shows no shelves, so the field goes to a dialog and no patch is made
    // here.
    if (isMultiMetricScorecard(settings)) {
      openScorecardDialog({ kind: 'metric', initialField: field })
      return undefined
    }
    return placeField(field, settings, part)
  })

export const autoBuildVisual = (): void => changeShelves(autoBuild)
