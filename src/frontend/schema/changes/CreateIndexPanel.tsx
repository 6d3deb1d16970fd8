/*
 * Builds an index from key columns, a unique flag and a name, and hands it to ChangePanel as a
 * create_index change. Columns, flag and typed name live in the kept form; the suggested name is
 * worked out again on each render and used until the user types one. A new wish from the parent
 * adjusts the kept form of a panel that is already open.
 */
import { useState } from 'react'
import { Checkbox } from '@/frontend/ui/Checkbox'
import { Field } from '@/frontend/ui/Field'
import { TextField } from '@/frontend/ui/TextField'
import type { CatalogTable } from '@/shared/data/schemaCatalog'
import type { IndexColumnSpec } from '@/shared/data/schemaDdl'
import { sameName } from '@/shared/sql/sameName'
import { ChangePanel, ERRORS_ID } from './ChangePanel'
import { isNameTaken } from './isNameTaken'
import { KeyColumns } from './KeyColumns'
import { suggestIndexName } from './suggestIndexName'
import { useKeptForm } from './useKeptForm'
import { useSchemaChange } from './useSchemaChange'

/** A wish to index a column. Each press makes a new one, also for the same column. */
export interface IndexWish {
  column?: string
}

interface CreateIndexPanelProps {
  table: CatalogTable
  wish: IndexWish
  onClose: () => void
}

/**
 * A wish without a column starts with an empty key; otherwise the key is that one column,
 * ascending.
 */
const columnsOf = ({ column }: IndexWish): IndexColumnSpec[] =>
  column === undefined ? [] : [{ name: column, direction: 'ASC' }]

export const CreateIndexPanel = ({ table, wish, onClose }: CreateIndexPanelProps) => {
  const [followedWish, setFollowedWish] = useState(wish)
  const kept = useKeptForm(table, 'createIndex', {
    columns: columnsOf(wish),
    isUnique: false,
    typedName: undefined,
  })
  const { columns, isUnique, typedName } = kept.form

  // Wishes are compared by identity, so a new object for the same column counts as a new wish.
  // Setting state while rendering makes React render again at once; without noting the wish here,
  // that would never end.
  if (wish !== followedWish) {
    setFollowedWish(wish)
    // With a key of a and b, a wish for b keeps both, while a wish for c replaces them with c
    // alone. The typed name is dropped either way, so the suggestion applies again.
    const isChosen = columns.some(({ name }) => sameName(wish.column, name))
    kept.change({ typedName: undefined, ...(!isChosen && { columns: columnsOf(wish) }) })
  }

  const suggested = suggestIndexName(
    table.name,
    columns.map((column) => column.name),
    isUnique,
  )
  // Only undefined falls back to the suggestion: a field that the user emptied stays empty and
  // gives an empty name.
  const name = (typedName ?? suggested).trim()
  const change = useSchemaChange(
    table,
    { kind: 'create_index', indexName: name, columns, isUnique },
    {
      done: `Created index "${name}" on ${table.fullName}`,
      refused: 'Failed to create index.',
      failed: 'Failed to execute CREATE INDEX.',
      taken:
        isNameTaken(name, table.indexes) && `An index named "${name}" already exists on ${table.fullName}.`,
    },
    onClose,
    kept.isKept,
  )
  // Quiet until a column is chosen or the name is edited; an emptied name counts as edited, since
  // it is no longer undefined.
  const errors = columns.length > 0 || typedName !== undefined ? change.errors : []

  return (
    <ChangePanel
      title={`Create Index on ${table.fullName}`}
      closeLabel="Close Create Index panel"
      change={change}
      errors={errors}
      placeholder="-- Select at least one column above to preview CREATE INDEX SQL"
      statement="CREATE INDEX"
      sqlTabTitle={`Index_${table.name}`}
      action="Create Index"
      progress="Creating…"
    >
      <div className="grid items-start gap-3 @2xl:grid-cols-[1fr_auto]">
        <Field label="Index Name">
          <TextField
            data-autofocus
            className="font-mono"
            placeholder="e.g. idx_orders_customer_id"
            value={typedName ?? suggested}
            onChange={(typed) => kept.change({ typedName: typed })}
            aria-invalid={errors.length > 0 || undefined}
            aria-describedby={errors.length > 0 ? ERRORS_ID : undefined}
          />
        </Field>
        <Field label="Constraint">
          <div className="flex h-7 items-center">
            <Checkbox checked={isUnique} onChange={(unique) => kept.change({ isUnique: unique })}>
              Unique Index
            </Checkbox>
          </div>
        </Field>
      </div>
      <KeyColumns
        columns={table.columns}
        chosen={columns}
        onChange={(chosen) => kept.change({ columns: chosen })}
      />
    </ChangePanel>
  )
}
