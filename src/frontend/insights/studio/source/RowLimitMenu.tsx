/*
 * Shows the size of the loaded dataset on a button whose menu changes the row limit. The limit
 * comes from the source and the preferred limit, and is corrected by what was actually read. A
 * choice goes to the insights store, which reloads the rows. Once rows were cut off, the button
 * turns into a warning and the SQL can be opened in an editor.
 */
import { getPreferredRowLimit } from '@/frontend/common/preferredRowLimit'
import { rowLimitChoices } from '@/frontend/common/rowLimitChoices'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Button } from '@/frontend/ui/Button'
import { Menu } from '@/frontend/ui/overlay/Menu'
import type { InsightSource } from '@/shared/insights/insightSource'
import { getSourceRowLimit } from '@/shared/insights/source/getSourceRowLimit'
import type { InsightDataset } from '@/shared/insights/source/insightDataset'
import { openInsightSql } from './openInsightSql'

interface RowLimitMenuProps {
  source: InsightSource
  dataset: InsightDataset
}

/**
 * A limit of 0 means no limit. With 7,200 rows this gives "First 7,200 rows" if truncated, "All
 * 7,200 rows" at limit 0, and otherwise "7,200 rows".
 */
const describeRows = ({ rows, truncated }: InsightDataset, limit: number): string => {
  if (truncated) return `First ${rows.length.toLocaleString()} rows`
  if (rows.length === 1) return '1 row'
  return `${limit === 0 ? 'All ' : ''}${rows.length.toLocaleString()} rows`
}

/** How many rows were read; opens the choice of how many may be. */
export const RowLimitMenu = ({ source, dataset }: RowLimitMenuProps) => {
  const isLoading = useInsightsStore((state) => state.datasetLoading)
  const { truncated, rows } = dataset
  // More rows than the limit without truncation show that the limit didn't apply: 7,200 complete
  // rows under a limit of 5,000 count as 0, so the menu marks All.
  const sourceLimit = getSourceRowLimit(source, getPreferredRowLimit())
  // A small table was read whole.
  const limit = !truncated && rows.length > sourceLimit ? 0 : sourceLimit
  // Reads the catalog at the moment of the choice, so this component needn't render again when the
  // catalog changes.
  const choose = (maxRows: number) =>
    void useInsightsStore.getState().setSourceMaxRows(maxRows, useWorkbenchStore.getState().catalog?.dialect)
  return (
    <>
      <Menu
        trigger={
          <Button
            menu
            pill
            variant={truncated ? 'warning' : 'muted'}
            size="small"
            disabled={isLoading}
            busy={isLoading}
            title="Click to change Insight row limit (5,000, 10,000, 50,000, 100,000, or All)"
            className="tabular-nums"
          >
            {describeRows(dataset, limit)}
          </Button>
        }
        entries={[
          { kind: 'heading', label: 'Insight Row Limit', note: 'Reloads dataset with selected limit' },
          ...rowLimitChoices(limit, choose),
          { kind: 'separator' },
          truncated && { label: 'Open SQL in Editor', onSelect: openInsightSql },
        ]}
      />
      {truncated && (
        <Button pill variant="muted" size="small" className="@max-6xl:hidden" onClick={openInsightSql}>
          Open SQL in Editor
        </Button>
      )}
    </>
  )
}
