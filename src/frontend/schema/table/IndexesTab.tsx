/*
 * Lists the indexes and foreign keys of a table and, where schema changes are allowed, offers to
 * create and drop indexes. Which tool is open is state of the parent, changed through onTools, so
 * it outlives a change of tab. A hint beside the heading opens the create panel for a foreign key
 * column that no index serves. Pressing Drop only marks an index by name, and the confirmation
 * then appears below its row.
 */
import { Zap } from 'lucide-react'
import type { Dispatch, SetStateAction } from 'react'
import { CreateIndexPanel } from '@/frontend/schema/changes/CreateIndexPanel'
import { DropIndexConfirmStrip } from '@/frontend/schema/changes/DropIndexConfirmStrip'
import { useSchemaTools } from '@/frontend/schema/useSchemaTools'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { type DataColumn, DataTable } from '@/frontend/ui/DataTable'
import { Tooltip } from '@/frontend/ui/overlay/Tooltip'
import { Pill } from '@/frontend/ui/Pill'
import { Truncate } from '@/frontend/ui/Truncate'
import type { CatalogForeignKey, CatalogIndex, CatalogTable } from '@/shared/data/schemaCatalog'
import { findUnindexedFkColumns } from './findUnindexedFkColumns'
import { IndexActions } from './IndexActions'
import type { IndexTools } from './indexTools'
import { LockNote } from './LockNote'
import { Mono } from './Mono'
import { Reference } from './Reference'
import { TabHeading } from './TabHeading'
import { ToolToggle } from './ToolToggle'

const yesOrNo = (value: boolean) => (value ? 'YES' : <span className="text-muted">NO</span>)

/**
 * These columns need nothing from the component and are shared by all renders. The one with the
 * actions depends on the open tool and is added in IndexesTab.
 */
const indexColumns: DataColumn<CatalogIndex>[] = [
  { title: 'Index Name', cell: ({ name }) => <Mono>{name}</Mono> },
  {
    title: 'Columns',
    cell: ({ columns }) => <Truncate className="max-w-[28cqw]">{columns.join(', ')}</Truncate>,
  },
  { title: 'Unique', cell: ({ isUnique }) => yesOrNo(isUnique) },
  { title: 'Primary', cell: ({ isPrimary }) => yesOrNo(isPrimary) },
]

/**
 * A key over two columns comes as two entries, which may bear the same name. That is why the rows
 * are keyed by name and column together.
 */
const foreignKeyColumns: DataColumn<CatalogForeignKey>[] = [
  { title: 'Foreign Key', cell: ({ name }) => <Mono>{name}</Mono> },
  { title: 'Column', cell: ({ column }) => <Mono>{column}</Mono> },
  {
    title: 'References',
    // Renames the fields to the shape of a ForeignKeyTarget, which Reference looks up in the
    // catalog.
    cell: ({ referencedSchema: schema, referencedTable: table, referencedColumn: column }) => (
      <Reference to={{ schema, table, column }} />
    ),
  },
]

interface IndexHintProps {
  column: string
  onClick: () => void
}

const IndexHint = ({ column, onClick }: IndexHintProps) => (
  <Tooltip text={`Foreign key column "${column}" has no leading index. Click to create one.`}>
    <Pill tone="amber" icon={Zap} onClick={onClick}>
      Index {column}
    </Pill>
  </Tooltip>
)

interface IndexesTabProps {
  table: CatalogTable
  tools: IndexTools
  onTools: Dispatch<SetStateAction<IndexTools>>
}

export const IndexesTab = ({ table, tools, onTools }: IndexesTabProps) => {
  const { indexes, foreignKeys } = table
  // An undefined wish means a closed panel, while an empty object is an open one without a column
  // chosen beforehand. Tests for "open" must therefore not look at wish.column.
  const { wish, dropIndexTarget } = tools
  const access = useSchemaTools(table)
  const keepTableForms = useWorkbenchStore((state) => state.keepTableForms)
  const canUseSchemaDdl = access === 'usable'
  // A change closes its tool when it is done, by which time the other tool may have been opened.
  const drop = (name?: string) => onTools((now) => ({ ...now, dropIndexTarget: name }))
  // Forgets the kept form first, since a createIndex entry left in the store would open the panel
  // again when TabContent next mounts. The updater then changes wish alone and leaves a drop that
  // is being confirmed as it is.
  const closePanel = () => {
    keepTableForms(table.fullName, { createIndex: undefined })
    onTools((now) => ({ ...now, wish: undefined }))
  }
  // Made anew on each render, because its cells compare their index with the current
  // dropIndexTarget.
  const actions: DataColumn<CatalogIndex> = {
    title: 'Actions',
    numeric: true,
    // A second press on the same index takes the question back, and a press on another index moves
    // it there, so one index at most is being asked about.
    cell: (index) => (
      <IndexActions
        index={index}
        isConfirmingDrop={dropIndexTarget === index.name}
        onDrop={() => drop(dropIndexTarget === index.name ? undefined : index.name)}
      />
    ),
  }
  // Opening the create panel, by hint or by button, sets a whole new state without
  // dropIndexTarget, which closes an open confirmation. The panel and the confirmation test the
  // access besides their state, as a kept form can set a wish at the start whatever the access is.
  return (
    <>
      <TabHeading
        title={`Indexes (${indexes.length})`}
        beside={
          canUseSchemaDdl &&
          findUnindexedFkColumns(table).map((column) => (
            <IndexHint key={column} column={column} onClick={() => onTools({ wish: { column } })} />
          ))
        }
      >
        {access === 'locked' && <LockNote />}
        {canUseSchemaDdl && (
          <ToolToggle
            open={wish !== undefined}
            onToggle={(open) => (open ? onTools({ wish: {} }) : closePanel())}
          >
            Create Index
          </ToolToggle>
        )}
      </TabHeading>
      {canUseSchemaDdl && wish && <CreateIndexPanel table={table} wish={wish} onClose={closePanel} />}
      <DataTable
        aria-label="Indexes"
        columns={canUseSchemaDdl ? [...indexColumns, actions] : indexColumns}
        rows={indexes}
        rowKey={({ name }) => name}
        empty="No indexes reported for this table."
        below={({ name }) =>
          canUseSchemaDdl &&
          dropIndexTarget === name && (
            <DropIndexConfirmStrip table={table} indexName={name} onClose={() => drop()} />
          )
        }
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
