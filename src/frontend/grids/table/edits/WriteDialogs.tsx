/*
 * Shows the SQL of an update, an insert or a delete, and runs the write once the user confirms it.
 * The editing state holds at most one open dialog, whose kind picks the component and whose other
 * fields become its props. Update and insert arrive with their SQL, whereas the delete dialog
 * fetches its own after it opens. Progress of the first two is read from the shared row changes; a
 * delete keeps its progress and error in local state.
 */
import { Check, CodeXml, Plus, ShieldAlert, Trash2 } from 'lucide-react'
import { useEffect, useState } from 'react'
import { SqlListing } from '@/frontend/schema/SqlListing'
import { Callout } from '@/frontend/ui/Callout'
import { Dialog } from '@/frontend/ui/overlay/Dialog'
import { Spinner } from '@/frontend/ui/Spinner'
import { Tag } from '@/frontend/ui/Tag'
import { countOf } from '@/shared/counts'
import { deleteRow, previewDeleteRow } from './deleteRow'
import { formatRowKeySummary } from './rowKey'
import { executeApplyEdits } from './saveCellEdits'
import { useRowChanges } from './useRowChanges'
import type { TableEditing, WriteDialog } from './useTableEditing'

/**
 * Picks the one member of the dialog union with this kind, so each dialog gets exactly the fields
 * that its kind carries.
 */
type PropsOf<Kind> = Extract<WriteDialog, { kind: Kind }> & { editing: TableEditing }

const Statements = ({ sql }: { sql: string }) => (
  <SqlListing label="SQL" sql={sql} className="max-h-80 rounded-lg border border-line bg-subtle px-3 py-2" />
)

/**
 * The look of a dialog whose write touches production or deletes a row; the other one is for plain
 * previews.
 */
const atStake = { icon: ShieldAlert, tone: 'rose', line: 'rose' } as const
const toRead = { icon: CodeXml }

const UpdateDialog = ({ preview, confirmProduction, editing }: PropsOf<'update'>) => {
  const { fullName, closeDialog } = editing
  const isApplying = useRowChanges(({ saving }) => saving !== undefined)
  const label = confirmProduction ? 'Confirm & Apply to Production' : 'Apply Changes'
  // Sends the edits that the preview carries, so that the statements shown and the edits applied
  // belong together. Without success the dialog stays open.
  const apply = async () => {
    if (await executeApplyEdits(fullName, { edits: preview.edits })) closeDialog()
  }
  return (
    <Dialog
      size="lg"
      {...(confirmProduction ? atStake : toRead)}
      title={confirmProduction ? 'Confirm Production Table Updates' : 'Generated UPDATE SQL Preview'}
      description={`${fullName} · ${countOf(preview.statementCount, 'parameterized PK-scoped statement')}`}
      staysOnEscape
      busy={isApplying}
      submit={{ label: isApplying ? 'Applying…' : label, icon: Check, danger: confirmProduction, run: apply }}
      onClose={closeDialog}
    >
      <Statements sql={preview.sqlPreview} />
    </Dialog>
  )
}

const InsertDialog = ({ sqlPreview, confirmProduction, editing }: PropsOf<'insert'>) => {
  // A sent row without a failure is still under way. One failed row alone gives false, and a
  // failed one beside a pending one gives true; with no sent rows it is undefined, which isn't
  // busy either.
  const isInserting = useRowChanges(({ unsaved }) => unsaved.sentRows?.some(({ failure }) => !failure))
  const label = confirmProduction ? 'Confirm & Insert to Production' : 'Insert Row'
  return (
    <Dialog
      size="lg"
      {...(confirmProduction ? atStake : toRead)}
      title={confirmProduction ? 'Confirm Production Row Insert' : 'Generated INSERT SQL Preview'}
      description={`${editing.fullName} · 1 parameterized INSERT statement`}
      closeLabel="Close insert preview modal"
      busy={isInserting}
      submit={{
        label: isInserting ? 'Inserting…' : label,
        icon: Plus,
        danger: confirmProduction,
        disabled: !editing.canAddRow,
        run: editing.executeInsertRow,
      }}
      onClose={editing.closeDialog}
    >
      <Statements sql={sqlPreview} />
    </Dialog>
  )
}

const DeleteDialog = ({
  target,
  primaryKey,
  editing,
  onDeleted,
}: PropsOf<'delete'> & { onDeleted: () => void }) => {
  // While both this and the error are undefined, the statement is still being prepared. A failed
  // preview leaves it undefined, which keeps the delete button disabled.
  const [sql, setSql] = useState<string>()
  const [error, setError] = useState<string>()
  const [isDeleting, setDeleting] = useState(false)
  // Runs again if the dialog is given another target or key, because the SQL belongs to that one
  // row.
  useEffect(() => {
    void previewDeleteRow(target, primaryKey).then((preview) =>
      preview.ok ? setSql(preview.sqlPreview) : setError(preview.error),
    )
  }, [target, primaryKey])

  const executeDeleteRow = async () => {
    setDeleting(true)
    // Clears the message of an earlier try, so that it doesn't stand beside a running one.
    setError(undefined)
    const outcome = await deleteRow(target, primaryKey)
    setDeleting(false)
    // The dialog stays open with its SQL still set, so the button works for another try.
    if (!outcome.ok) return setError(outcome.error)
    // Also reached when no row was found to delete: that counts as done, and a toast has told the
    // user about it.
    editing.closeDialog()
    onDeleted()
  }

  return (
    <Dialog
      {...atStake}
      title={
        <span className="flex items-center gap-2">
          Confirm Delete Row {editing.isProduction && <Tag tone="rose">Production</Tag>}
        </span>
      }
      description={
        <span className="wrap-anywhere line-clamp-2">
          {editing.fullName} · {formatRowKeySummary(primaryKey)}
        </span>
      }
      closeLabel="Close delete confirmation modal"
      busy={isDeleting}
      submit={{
        label: isDeleting ? 'Deleting…' : 'Delete Row',
        icon: Trash2,
        danger: true,
        disabled: !sql,
        run: executeDeleteRow,
      }}
      onClose={editing.closeDialog}
    >
      <div className="grid gap-3">
        {sql && <Statements sql={sql} />}
        {error && <Callout kind="error">{error}</Callout>}
        {sql === undefined && error === undefined && (
          <p role="status" className="flex h-9.5 items-center gap-2 text-secondary">
            <Spinner /> Preparing DELETE statement…
          </p>
        )}
      </div>
    </Dialog>
  )
}

/** The SQL of a write, before it runs. */
export const WriteDialogs = ({ editing, onDeleted }: { editing: TableEditing; onDeleted: () => void }) => {
  const { dialog } = editing
  // Without an open dialog the kind is undefined, which ends in the default case and renders
  // nothing.
  switch (dialog?.kind) {
    case 'update':
      return <UpdateDialog {...dialog} editing={editing} />
    case 'insert':
      return <InsertDialog {...dialog} editing={editing} />
    case 'delete':
      return <DeleteDialog {...dialog} editing={editing} onDeleted={onDeleted} />
    default:
      return null
  }
}
