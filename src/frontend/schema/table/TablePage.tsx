/*
 * Shows one table or view: header, key figures and tabs for columns, indexes and DDL. The first
 * tab and the open tools are worked out on mount from forms left in the workbench store and from
 * the tab that was asked for beforehand. After that the page holds the tab, and TabContent holds
 * the tools, passing them down with their setters. The capabilities of the role decide whether DDL
 * is offered at all.
 */
import { useEffect, useState } from 'react'
import { useRoleStore } from '@/frontend/roles/roleStore'
import { DdlPanel } from '@/frontend/schema/ddl/DdlPanel'
import { FigureStrip } from '@/frontend/schema/FigureStrip'
import { reportsFileSize } from '@/frontend/schema/reportsFileSize'
import { useInspectedSource } from '@/frontend/schema/useInspectedSource'
import { findTableForms } from '@/frontend/state/workbench/tableForms'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { CornerRoom } from '@/frontend/ui/cornerRoom'
import { Tabs } from '@/frontend/ui/Tabs'
import { formatBytes } from '@/shared/counts'
import type { CatalogTable } from '@/shared/data/schemaCatalog'
import { ColumnsTab } from './ColumnsTab'
import { IndexesTab } from './IndexesTab'
import type { IndexTools } from './indexTools'
import { getFirstTab, type InspectorTab, setFirstTab } from './inspectorTab'
import { TableHeader } from './TableHeader'

interface TabContentProps {
  table: CatalogTable
  showDdlTab: boolean
  tab: InspectorTab
}

/**
 * Reads the store at the moment of the call without subscribing, which is enough for initial
 * state.
 */
const typedFormsOf = ({ fullName }: CatalogTable) => findTableForms(useWorkbenchStore.getState(), fullName)

/** Where the user has left a form. */
const findFirstTab = (table: CatalogTable): InspectorTab => {
  const { addColumn, createIndex } = typedFormsOf(table)
  // Only a kept index form without a column form leads to the indexes. With both, or neither, the
  // tab set by setFirstTab counts.
  return createIndex && !addColumn ? 'indexes' : getFirstTab()
}

/**
 * The parts of a table. Its tools stay open from part to part, but from table to table only if something is typed
 * in them.
 */
const TabContent = ({ table, showDdlTab, tab }: TabContentProps) => {
  // Held above the switch, since the tabs themselves unmount when another is chosen. The
  // initialisers run on mount only, so later typing doesn't open or close anything.
  const [showAddColumn, setShowAddColumn] = useState(() => typedFormsOf(table).addColumn !== undefined)
  const [indexTools, setIndexTools] = useState<IndexTools>(() =>
    typedFormsOf(table).createIndex ? { wish: {} } : {},
  )
  switch (tab) {
    case 'columns':
      return (
        <ColumnsTab
          table={table}
          showsDdl={showDdlTab}
          isAdding={showAddColumn}
          onAdding={setShowAddColumn}
        />
      )
    case 'indexes':
      return <IndexesTab table={table} tools={indexTools} onTools={setIndexTools} />
    case 'ddl':
      return <DdlPanel table={table} size="full" />
  }
}

/** A table or view: what it is made of. */
export const TablePage = ({ table }: { table: CatalogTable }) => {
  const [chosenTab, setActiveTab] = useState(() => findFirstTab(table))
  // Runs after the initial state has read the requested tab, so a request serves one page and the
  // next starts with the columns again.
  useEffect(() => setFirstTab('columns'), [])
  const { showTechnicalSchemaHealth, showSqlEditor, allowSchemaDdlTools } = useRoleStore(
    (state) => state.capabilities,
  )
  const showDdlTab = showTechnicalSchemaHealth || showSqlEditor
  // The choice itself is left alone: if the role loses the DDL tab the columns are shown, and if
  // it regains the tab the DDL returns.
  const activeTab = chosenTab === 'ddl' && !showDdlTab ? 'columns' : chosenTab
  const { fullName, rowCountEstimate, columns, indexes, foreignKeys, storageSizeBytes } = table
  // The hook has to stay on the left of &&. On the right it would be skipped for tables without a
  // size, and the order of hooks would change between renders.
  const isFileSize = reportsFileSize(useInspectedSource().dialect) && storageSizeBytes !== undefined
  // An unknown row count gives a dash, but an estimate of 0 is shown as 0, because ?? replaces
  // only null and undefined.
  const figures = [
    { label: 'Rows', value: rowCountEstimate?.toLocaleString() ?? '—' },
    { label: 'Columns', value: columns.length.toLocaleString() },
    { label: 'Indexes', value: indexes.length.toLocaleString() },
    { label: 'Storage', value: formatBytes(storageSizeBytes), ...(isFileSize && { subLabel: 'Whole file' }) },
  ]
  // The second label counts both lists of its tab: 2 indexes and 3 foreign keys make 5, while the
  // figure above says 2.
  const tabs: { value: InspectorTab; label: string }[] = [
    { value: 'columns', label: `Columns (${columns.length})` },
    { value: 'indexes', label: `Indexes & Keys (${indexes.length + foreignKeys.length})` },
  ]
  if (showDdlTab) tabs.push({ value: 'ddl', label: 'DDL Preview' })
  // The key on TabContent discards its state when the table or the right to change schemas
  // differs, so the initialisers look for kept forms anew.
  return (
    <article aria-label={fullName} className="flex h-full flex-col">
      <TableHeader table={table} />
      <div className="min-h-0 flex-1 overflow-y-auto [container-type:size]">
        <div className="flex flex-col gap-3 px-5 py-4">
          <FigureStrip figures={figures} />
          <Tabs
            aria-label="Structure"
            className="shrink-0"
            tabs={tabs}
            value={activeTab}
            onChange={setActiveTab}
          />
          <div role="tabpanel" className="flex flex-col gap-3">
            <TabContent
              key={`${fullName} ${allowSchemaDdlTools}`}
              table={table}
              showDdlTab={showDdlTab}
              tab={activeTab}
            />
          </div>
        </div>
        <CornerRoom />
      </div>
    </article>
  )
}
