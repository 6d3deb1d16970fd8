/*
 * Lists the columns of a table, with a filter by name for long tables and, where schema changes
 * are allowed, a form to add a column. The filter lives here and is lost when the tab is left,
 * while the parent holds whether the form is open. What has been typed in the form is kept in the
 * workbench store under the full name of the table. On request the DDL of the table follows below
 * the list.
 */
import { KeyRound, Link2 } from 'lucide-react'
import { useState } from 'react'
import { AddColumnPanel } from '@/frontend/schema/changes/AddColumnPanel'
import { DdlPanel } from '@/frontend/schema/ddl/DdlPanel'
import { useSchemaTools } from '@/frontend/schema/useSchemaTools'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { cx } from '@/frontend/ui/cx'
import { type DataColumn, DataTable } from '@/frontend/ui/DataTable'
import { SearchField } from '@/frontend/ui/SearchField'
import { Truncate } from '@/frontend/ui/Truncate'
import { toneLook } from '@/frontend/ui/tone'
import type { CatalogColumn, CatalogTable } from '@/shared/data/schemaCatalog'
import { LockNote } from './LockNote'
import { Mono } from './Mono'
import { Reference } from './Reference'
import { TabHeading } from './TabHeading'
import { ToolToggle } from './ToolToggle'

/**
 * The keys are at once the text on the badge and the values that its prop accepts, so another kind
 * of key needs an entry here first.
 */
const badges = {
  PK: { icon: KeyRound, look: toneLook.mint, meaning: 'Primary key' },
  FK: { icon: Link2, look: toneLook.sky, meaning: 'Foreign key' },
}

const KeyBadge = ({ of }: { of: keyof typeof badges }) => {
  const { icon: Icon, look, meaning } = badges[of]
  return (
    <span
      title={meaning}
      className={cx('inline-flex items-center gap-1 rounded-sm px-1.5 font-semibold text-2xs', look)}
    >
      <Icon className="size-2.5" />
      {of}
    </span>
  )
}

/** More columns than these fill the list beyond a glance. */
const MANY_COLUMNS = 20

const nothing = <span className="text-muted">—</span>

const columns: DataColumn<CatalogColumn>[] = [
  {
    title: 'Column',
    cell: ({ name }) => <Truncate className="max-w-[42cqw] select-text font-medium">{name}</Truncate>,
  },
  {
    title: 'Key',
    // Both badges can stand together: a column may be part of the primary key and refer to another
    // table as well.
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
  { title: 'Type', cell: ({ dataType }) => <Mono>{dataType}</Mono> },
  {
    title: 'Nullable',
    cell: ({ nullable }) => (nullable ? <span className="text-muted">YES</span> : 'NO'),
  },
  {
    title: 'Default / Reference',
    cell: ({ foreignKeyTarget, defaultValue }) => {
      // A reference takes the place of a default: a column with both shows only where it leads.
      if (foreignKeyTarget) return <Reference to={foreignKeyTarget} arrow />
      // The loose comparison catches null and undefined alike, while a default such as "0" is
      // still shown.
      return defaultValue == null ? nothing : <Mono>{defaultValue}</Mono>
    },
  },
]

interface ColumnsTabProps {
  table: CatalogTable
  showsDdl: boolean
  isAdding: boolean
  onAdding: (isAdding: boolean) => void
}

export const ColumnsTab = ({ table, showsDdl, isAdding, onAdding }: ColumnsTabProps) => {
  const [filter, setFilter] = useState('')
  // Anything but 'locked' and 'usable' shows neither the note nor the button.
  const tools = useSchemaTools(table)
  const keepTableForms = useWorkbenchStore((state) => state.keepTableForms)
  // With nothing but blanks typed this is empty, and every name includes the empty string, so all
  // columns stay. Typing " ID " finds "CustomerId".
  const wanted = filter.trim().toLowerCase()
  const toggleForm = (isOpen: boolean) => {
    // Clears the kept entry on opening as well as on closing. If it stayed after closing,
    // TabContent would find it on its next mount and open the form again.
    keepTableForms(table.fullName, { addColumn: undefined })
    onAdding(isOpen)
  }
  // Only the rows are filtered. The heading and the test for many columns go by the whole table,
  // so the search field doesn't vanish while it narrows the list.
  const shown = table.columns.filter(({ name }) => name.toLowerCase().includes(wanted))
  return (
    <>
      <TabHeading title={`Table Columns (${table.columns.length})`}>
        {table.columns.length > MANY_COLUMNS && (
          <SearchField label="Filter columns" className="w-56" value={filter} onChange={setFilter} />
        )}
        {tools === 'locked' && <LockNote />}
        {tools === 'usable' && (
          <ToolToggle open={isAdding} onToggle={toggleForm}>
            Add Column
          </ToolToggle>
        )}
      </TabHeading>
      {tools === 'usable' && isAdding && <AddColumnPanel table={table} onClose={() => toggleForm(false)} />}
      <DataTable
        aria-label="Columns"
        // As much as the window has room for beside the DDL, so that both are in sight.
        className="max-h-[max(280px,100cqh-384px)]"
        columns={columns}
        rows={shown}
        rowKey={({ name }) => name}
        empty={filter && 'No column has this name'}
      />
      {showsDdl && <DdlPanel table={table} size="compact" />}
    </>
  )
}
