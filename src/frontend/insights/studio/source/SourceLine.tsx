/*
 * Puts the source's description beside the row limit menu, which appears only once a dataset is
 * loaded. As the container narrows, the icon and description go first and leave the row count;
 * narrower still, the whole line is hidden.
 */
import { Database } from 'lucide-react'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { Truncate } from '@/frontend/ui/Truncate'
import type { InsightSource } from '@/shared/insights/insightSource'
import { describeSource } from './describeSource'
import { RowLimitMenu } from './RowLimitMenu'

/** Where the rows come from, and how many there are. */
export const SourceLine = ({ source }: { source: InsightSource }) => {
  const dataset = useInsightsStore((state) => state.dataset)
  return (
    <div className="flex min-w-0 @max-lg:hidden items-center gap-1.5 text-secondary text-sm">
      <Database className="size-3.5 text-muted @max-3xl:hidden" />
      <Truncate className="@max-3xl:hidden">{describeSource(source)}</Truncate>
      {dataset && <RowLimitMenu source={source} dataset={dataset} />}
    </div>
  )
}
