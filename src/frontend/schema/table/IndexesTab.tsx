import { type DataColumn, DataTable } from '@/frontend/ui/DataTable'
import { Truncate } from '@/frontend/ui/Truncate'
import type { CatalogForeignKey, CatalogIndex, CatalogTable } from '@/shared/data/schemaCatalog'
import { LockNote } from './LockNote'
import { Reference } from './Reference'
import { TabHeading } from './TabHeading'
import { useSchemaTools } from './useSchemaTools'

const mono = (text: string) => <Truncate className="select-text font-mono text-sm">{text}</Truncate>
const yesOrNo = (value: boolean) => (value ? 'YES' : <span className="text-muted">NO</span>)

const indexColumns: DataColumn<CatalogIndex>[] = [
  { title: 'Index Name', cell: ({ name }) => mono(name) },
  { title: 'Columns', cell: ({ columns }) => <Truncate>{columns.join(', ')}</Truncate> },
  { title: 'Unique', cell: ({ isUnique }) => yesOrNo(isUnique) },
  { title: 'Primary', cell: ({ isPrimary }) => yesOrNo(isPrimary) },
]

const foreignKeyColumns: DataColumn<CatalogForeignKey>[] = [
  { title: 'Foreign Key', cell: ({ name }) => mono(name) },
  { title: 'Column', cell: ({ column }) => mono(column) },
  {
    title: 'References',
    cell: ({ referencedSchema: schema, referencedTable: table, referencedColumn: column }) => (
      <Reference to={{ schema, table, column }} />
    ),
  },
]

export const IndexesTab = ({ table }: { table: CatalogTable }) => {
  const { indexes, foreignKeys } = table
  const tools = useSchemaTools(table)
  return (
    <>
      <TabHeading title={`Indexes (${indexes.length})`}>{tools === 'locked' && <LockNote />}</TabHeading>
      <DataTable
        aria-label="Indexes"
        columns={indexColumns}
        rows={indexes}
        rowKey={({ name }) => name}
        empty="No indexes reported for this table."
      />
      {foreignKeys.length > 0 && (
        <DataTable
          aria-label="Foreign keys"
          columns={foreignKeyColumns}
          rows={foreignKeys}
          rowKey={({ name, column }) => `${name} ${column}`}
        />
      )}
    </>
  )
}
