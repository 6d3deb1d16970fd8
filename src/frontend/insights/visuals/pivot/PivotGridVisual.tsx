/*
 * Computes a pivot matrix from the rows and shows it under a header with counts and an export
 * button. The encoding becomes shelves, the shelves and filters become the matrix, and the folded
 * groups then narrow its rows to `visibleRows`. The table, the count in the header and the export
 * all take these same rows. Folding is local state and never recomputes the matrix.
 */
import { Download } from 'lucide-react'
import { useMemo, useState } from 'react'
import { useChartTheme } from '@/frontend/insights/charts/theme/useChartTheme'
import { useEntrance, useWhileEntering } from '@/frontend/insights/motion/entrance'
import { useDataEncoding } from '@/frontend/insights/visuals/useDataEncoding'
import type { VisualProps } from '@/frontend/insights/visuals/visual'
import { Button } from '@/frontend/ui/Button'
import { Truncate } from '@/frontend/ui/Truncate'
import { buildPivotMatrix } from '@/shared/insights/engine/pivot/buildPivotMatrix'
import { resolveBarColors } from './dataBars'
import { PivotTable } from './PivotTable'
import { buildPivotExport, namePivotExport } from './pivotExport'

const ENTRANCE_MS = 920

/** A measure by rows and columns, with groups that fold. */
export const PivotGridVisual = ({ settings, rows, filters, title, motion, onExportData }: VisualProps) => {
  // Both options count as on when they, or `pivotOptions` as a whole, are missing.
  const { colorConfig, pivotOptions: { showGrandTotal = true, showDataBars = true } = {} } = settings.encoding
  const theme = useChartTheme()
  const entrance = useWhileEntering(useEntrance(motion), ENTRANCE_MS)
  const shelves = useDataEncoding(settings.encoding)
  const matrix = useMemo(() => buildPivotMatrix(rows, shelves, filters), [rows, shelves, filters])

  // Holds the keys of folded groups. The type admits undefined so that a row without a parent can
  // be looked up as it is; `toggleGroup` adds only strings, so such a row is never hidden.
  const [collapsedGroups, setCollapsedGroups] = useState<ReadonlySet<string | undefined>>(new Set())
  // Rows go by their parent's key, not their own, so folding a group doesn't by itself remove the
  // row that carries its key and opens it again.
  const visibleRows = useMemo(
    () => matrix.rows.filter(({ parentGroupKey }) => !collapsedGroups.has(parentGroupKey)),
    [matrix, collapsedGroups],
  )
  const toggleGroup = (groupKey: string) => {
    // React compares state by identity, so a changed set has to be a new one. `delete` returns
    // false if the key wasn't there, and then the group is folded instead.
    const toggled = new Set(collapsedGroups)
    if (!toggled.delete(groupKey)) toggled.add(groupKey)
    setCollapsedGroups(toggled)
  }

  return (
    <div className="@container flex h-full flex-col">
      <header className="flex h-9 shrink-0 items-center gap-1.5 border-line border-b pr-1.5 pl-3 text-muted text-sm">
        <Truncate className="max-w-1/2 shrink-0 font-semibold text-strong">{matrix.measureLabel}</Truncate>·
        <Truncate className="flex-1">
          {visibleRows.length.toLocaleString()} summary rows from {matrix.filteredRowCount.toLocaleString()}{' '}
          records
        </Truncate>
        {onExportData && (
          <Button
            variant="muted"
            size="small"
            icon={Download}
            iconWhen="cramped"
            title="Export XLSX / CSV"
            onClick={() =>
              onExportData(buildPivotExport(matrix, visibleRows, showGrandTotal), namePivotExport(title))
            }
          >
            Export XLSX / CSV
          </Button>
        )}
      </header>
      {visibleRows.length > 0 ? (
        <PivotTable
          matrix={matrix}
          visibleRows={visibleRows}
          collapsedGroups={collapsedGroups}
          onToggleGroup={toggleGroup}
          barColors={showDataBars ? resolveBarColors(theme, colorConfig) : undefined}
          showGrandTotal={showGrandTotal}
          entrance={entrance}
        />
      ) : (
        <p className="m-auto p-6 text-center text-muted">
          No summary rows match the current shelves & filters.
        </p>
      )}
    </div>
  )
}
