import { ChartColumn } from 'lucide-react'
import { memo, useDeferredValue, useMemo } from 'react'
import { AwaitParts } from '@/frontend/common/lazyPart'
import { EmptyState } from '@/frontend/ui/EmptyState'
import { findFilterProblem } from '@/shared/insights/engine/rows/readTexts'
import { findVisual } from './insightVisuals'
import { findUnshownValues } from './visuals/findUnshownValues'
import type { VisualProps } from './visuals/visual'

const DrawnVisual = memo((props: VisualProps) => {
  const { settings, rows, filters } = props
  const { visualType, encoding } = settings
  const problem = useMemo(
    () => findFilterProblem(rows, filters) ?? findUnshownValues({ visualType, encoding }, rows).problem,
    [visualType, encoding, rows, filters],
  )
  const { View } = findVisual(visualType) ?? {}
  // A file of a later version may name a kind that this one doesn't know.
  if (!View)
    return (
      <EmptyState
        icon={ChartColumn}
        title={`This version cannot draw a visual of the kind "${visualType}".`}
      />
    )
  if (problem) return <EmptyState icon={ChartColumn} title={problem} />
  return (
    <AwaitParts>
      <View {...props} />
    </AwaitParts>
  )
})

/**
 * Rows, drawn by the visual that the settings name. It fills the room it is given. The page doesn't wait for tiles: one
 * click can change forty.
 */
export const VisualView = (props: VisualProps) => {
  const late = useDeferredValue<VisualProps | null>(props, null)
  const shown = props.compactTile ? late : props
  return shown && <DrawnVisual {...shown} />
}
