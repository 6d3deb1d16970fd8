import { useState } from 'react'
import { DdlPanel } from '@/frontend/schema/ddl/DdlPanel'
import { type DataColumn, DataTable } from '@/frontend/ui/DataTable'
import { SearchField } from '@/frontend/ui/SearchField'
import { Truncate } from '@/frontend/ui/Truncate'
import type { CatalogColumn, CatalogTable } from '@/shared/data/schemaCatalog'
import { KeyBadge } from './KeyBadge'
import { LockNote } from './LockNote'
import { Reference } from './Reference'
import { TabHeading } from './TabHeading'
import { useSchemaTools } from './useSchemaTools'

/** More columns than these fill the list beyond a glance. */
const MANY_COLUMNS = 20

const nothing = <span className="text-muted">—</span>

const mono = (text: string) => <Truncate className="font-mono text-sm">{text}</Truncate>

const columns: DataColumn<CatalogColumn>[] = [
  { title: 'Column', cell: ({ name }) => <Truncate className="select-text font-medium">{name}</Truncate> },
  {
    title: 'Key',
    cell: ({ isPrimaryKey, isForeignKey }) =>
      isPrimaryKey || isForeignKey ? (
        <span className="flex gap-1">
          {isPrimaryKey && <KeyBadge of="PK" />}
          {isForeignKey && <KeyBadge of="FK" />}
        </span>
      ) : (
        nothing
      ),
  },
  { title: 'Type', cell: ({ dataType }) => mono(dataType) },
  {
    title: 'Nullable',
    cell: ({ nullable }) => (nullable ? <span className="text-muted">YES</span> : 'NO'),
  },
  {
    title: 'Default / Reference',
    cell: ({ foreignKeyTarget, defaultValue }) => {
      if (foreignKeyTarget) return <Reference to={foreignKeyTarget} arrow />
      return defaultValue == null ? nothing : mono(defaultValue)
    },
  },
]

interface ColumnsTabProps {
  table: CatalogTable
  showsDdl: boolean
}

export const ColumnsTab = ({ table, showsDdl }: ColumnsTabProps) => {
  const [filter, setFilter] = useState('')
  const tools = useSchemaTools(table)
  const wanted = filter.trim().toLowerCase()
  const shown = table.columns.filter(({ name }) => name.toLowerCase().includes(wanted))
  return (
    <>
      <TabHeading title={`Table Columns (${table.columns.length})`}>
        {table.columns.length > MANY_COLUMNS && (
          <SearchField label="Filter columns" className="w-56" value={filter} onChange={setFilter} />
        )}
        {tools === 'locked' && <LockNote />}
      </TabHeading>
      <DataTable
        aria-label="Columns"
        className="min-h-0 shrink"
        columns={columns}
        rows={shown}
        rowKey={({ name }) => name}
      />
      {showsDdl && <DdlPanel table={table} size="compact" />}
    </>
  )
}
