import { Funnel } from 'lucide-react'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { Button } from '@/frontend/ui/Button'
import { Pill } from '@/frontend/ui/Pill'
import { Toolbar } from '@/frontend/ui/Toolbar'
import { describeCrossFilter } from '@/shared/insights/dashboard/crossFilters'

export const CrossFilterBar = () => {
  const crossFilters = useInsightsStore((state) => state.crossFilters)
  const { toggleCrossFilter, clearCrossFilters } = useInsightsStore.getState()
  if (crossFilters.length === 0) return null
  return (
    <Toolbar
      aria-label="Cross-filters"
      size="small"
      wraps
      className="kx-glass-header shrink-0 bg-surface pl-4"
    >
      {crossFilters.map((crossFilter) => (
        <Pill
          key={crossFilter.sourceTileId}
          tone="accent"
          icon={Funnel}
          removeLabel={`Remove filter ${crossFilter.field}`}
          onRemove={() => toggleCrossFilter(crossFilter)}
        >
          Filtered: {describeCrossFilter(crossFilter)}
        </Pill>
      ))}
      <Button variant="muted" size="small" onClick={clearCrossFilters}>
        Clear
      </Button>
    </Toolbar>
  )
}
