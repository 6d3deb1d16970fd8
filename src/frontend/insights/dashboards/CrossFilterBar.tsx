import { Funnel } from 'lucide-react'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { Button } from '@/frontend/ui/Button'
import { Pill } from '@/frontend/ui/Pill'
import { Toolbar } from '@/frontend/ui/Toolbar'
import { describeCrossFilter } from '@/shared/insights/dashboard/crossFilters'

/**
 * Floats in the gap between header and tiles. A row of its own would push the tiles down, and with them the
 * mark that a second click clears.
 */
export const CrossFilterBar = () => {
  const crossFilters = useInsightsStore((state) => state.crossFilters)
  const { toggleCrossFilter, clearCrossFilters } = useInsightsStore.getState()
  if (crossFilters.length === 0) return null
  return (
    <div className="relative z-1 flex h-0 justify-center px-4">
      <Toolbar
        aria-label="Cross-filters"
        size="small"
        bare
        className="mt-0.5 max-h-6.5 rounded-lg border border-hairline bg-surface shadow-card transition-opacity starting:opacity-0"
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
    </div>
  )
}
