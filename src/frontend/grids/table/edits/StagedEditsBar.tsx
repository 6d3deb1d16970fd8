/*
 * Sums up the staged cell edits of a table and offers to preview, discard or save them. The edits
 * and the handlers come from the table's editing state, while the running save is read from the
 * shared row changes. As long as a save runs, Discard is disabled and the save button is busy. A
 * refused edit turns the whole bar rose and puts its message beside the count.
 */
import { Check, CircleAlert } from 'lucide-react'
import { isRefused } from '@/frontend/state/workbench/tableGrid/tableGridSession'
import { Button } from '@/frontend/ui/Button'
import { cx } from '@/frontend/ui/cx'
import { countOf } from '@/shared/counts'
import { discardCellEdits } from './saveCellEdits'
import { useRowChanges } from './useRowChanges'
import type { TableEditing } from './useTableEditing'

export const StagedEditsBar = ({ editing }: { editing: TableEditing }) => {
  const { cellEdits, fullName, handlePreviewSql, handleSaveChanges } = editing
  const saving = useRowChanges((changes) => changes.saving)
  // Just the first refused edit is explained, even if several are; the next message can show once
  // that one is settled.
  const refusal = cellEdits.find(isRefused)?.doubt?.message
  // Stands below the hook, since React needs the same hooks to run on each render.
  if (cellEdits.length === 0) return null
  return (
    <section
      aria-label="Unsaved edits"
      className={cx(
        'flex min-h-9 shrink-0 flex-wrap items-center justify-end gap-1.5 border-line border-b py-1 pr-2.5 pl-3.5 text-sm',
        refusal ? 'bg-rose text-rose-fg' : 'bg-warm-soft dark:bg-pick',
      )}
    >
      {refusal ? <CircleAlert /> : <span className="size-1.5 rounded-full bg-warm" />}
      <span role="status" className="font-medium tabular-nums">
        {countOf(cellEdits.length, 'unsaved edit')}
      </span>
      <span
        role="alert"
        title={refusal}
        className={cx('min-w-0 grow select-text truncate', refusal && 'basis-60')}
      >
        {refusal}
      </span>
      <Button size="small" onClick={() => void handlePreviewSql(false)}>
        Preview SQL
      </Button>
      <Button size="small" disabled={Boolean(saving)} onClick={() => discardCellEdits(fullName)}>
        Discard
      </Button>
      <Button
        size="small"
        variant="primary"
        icon={Check}
        busy={Boolean(saving)}
        onClick={() => void handleSaveChanges(false)}
      >
        {saving ? 'Saving…' : 'Save Changes'}
      </Button>
    </section>
  )
}
