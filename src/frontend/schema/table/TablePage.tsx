import { useState } from 'react'
import { useRoleStore } from '@/frontend/roles/roleStore'
import { DdlPanel } from '@/frontend/schema/ddl/DdlPanel'
import { FigureStrip } from '@/frontend/schema/FigureStrip'
import { Tabs } from '@/frontend/ui/Tabs'
import type { CatalogTable } from '@/shared/data/schemaCatalog'
import { ColumnsTab } from './ColumnsTab'
import { formatBytes } from './formatBytes'
import { IndexesTab } from './IndexesTab'
import { TableHeader } from './TableHeader'

type InspectorTab = 'columns' | 'indexes' | 'ddl'

/** A table or view: what it is made of. */
export const TablePage = ({ table }: { table: CatalogTable }) => {
  const [chosenTab, setActiveTab] = useState<InspectorTab>('columns')
  const showDdlTab = useRoleStore(
    ({ capabilities }) => capabilities.showTechnicalSchemaHealth || capabilities.showSqlEditor,
  )
  const activeTab = chosenTab === 'ddl' && !showDdlTab ? 'columns' : chosenTab
  const { fullName, rowCountEstimate, columns, indexes, foreignKeys, storageSizeBytes } = table
  const figures = [
    { label: 'Rows', value: rowCountEstimate?.toLocaleString() ?? '—' },
    { label: 'Columns', value: columns.length.toLocaleString() },
    { label: 'Indexes', value: indexes.length.toLocaleString() },
    { label: 'Storage', value: formatBytes(storageSizeBytes) },
  ]
  const tabs: { value: InspectorTab; label: string }[] = [
    { value: 'columns', label: `Columns (${columns.length})` },
    { value: 'indexes', label: `Indexes & Keys (${indexes.length + foreignKeys.length})` },
  ]
  if (showDdlTab) tabs.push({ value: 'ddl', label: 'DDL Preview' })
  return (
    <article aria-label={fullName} className="flex h-full flex-col">
      <TableHeader table={table} />
      <div className="min-h-0 flex-1 overflow-y-auto">
        <div className="flex h-full min-h-130 flex-col gap-3 px-5 py-4">
          <FigureStrip figures={figures} />
          <Tabs
            aria-label="Structure"
            className="shrink-0"
            tabs={tabs}
            value={activeTab}
            onChange={setActiveTab}
          />
          <div key={fullName} role="tabpanel" className="flex min-h-0 flex-1 flex-col gap-3">
            {activeTab === 'columns' && <ColumnsTab table={table} showsDdl={showDdlTab} />}
            {activeTab === 'indexes' && <IndexesTab table={table} />}
            {activeTab === 'ddl' && <DdlPanel table={table} size="full" />}
          </div>
        </div>
      </div>
    </article>
  )
}
