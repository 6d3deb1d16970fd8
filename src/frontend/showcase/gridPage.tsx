import { useState } from 'react'
import { createRoot } from 'react-dom/client'
import '@/frontend/ui/theme.css'
import { paintElement } from '@/frontend/appearance/paintElement'
import { DEFAULT_PALETTE } from '@/frontend/appearance/palettes'
import { RowLimitIndicator } from '@/frontend/grids/RowLimitIndicator'
import { SqlResultsGrid } from '@/frontend/grids/SqlResultsGrid'
import { Toasts } from '@/frontend/ui/overlay/Toasts'
import { makeResultSet } from './makeResultSet'

/** The result grid alone: `grid.html?rows=100000&columns=30&theme=dark` */
const address = new URLSearchParams(location.search)
const theme = address.get('theme') === 'dark' ? 'dark' : 'light'
paintElement(document.documentElement, DEFAULT_PALETTE[theme], theme)

const resultSet = makeResultSet(Number(address.get('rows') ?? 100_000), Number(address.get('columns') ?? 30))

const GridPage = () => {
  const [isMaximized, setIsMaximized] = useState(false)
  const [isSynced, setIsSynced] = useState(false)
  return (
    <div className="h-full bg-surface text-strong">
      <SqlResultsGrid
        resultSet={resultSet}
        leftToolbar={
          <>
            <strong className="px-1 font-semibold">Results</strong>
            <RowLimitIndicator
              rowCount={resultSet.rowCount}
              executionTimeMs={42}
              helperNote="Updates query TOP / LIMIT & re-runs"
              onSelectLimit={() => {}}
            />
          </>
        }
        resultsMaximized={isMaximized}
        onToggleMaximize={() => setIsMaximized(!isMaximized)}
        columnSizingStorageKey="kit"
        onVisualize={() => {}}
        onExport={() => {}}
        onQueryTransformChange={() => setIsSynced(true)}
        sqlSyncedFromGrid={isSynced}
        onRerunQuery={() => setIsSynced(false)}
      />
      <Toasts />
    </div>
  )
}
const root = document.getElementById('root')
if (root) createRoot(root).render(<GridPage />)
