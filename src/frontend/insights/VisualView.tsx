import { ChartColumn } from 'lucide-react'
import { useMemo } from 'react'
import { AwaitParts } from '@/frontend/common/lazyPart'
import { EmptyState } from '@/frontend/ui/EmptyState'
import { findVisual } from './insightVisuals'
import { findTextValues } from './visuals/findTextValues'
import type { VisualProps } from './visuals/visual'

/** Rows, drawn by the visual that the settings name. It fills the room it is given. */
export const VisualView = (props: VisualProps) => {
  const { settings, rows } = props
  const { visualType, encoding } = settings
  const { problem } = useMemo(
    () => findTextValues({ visualType, encoding }, rows),
    [visualType, encoding, rows],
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
}
