import { Check } from 'lucide-react'
import { Button } from '@/frontend/ui/Button'
import { countOf } from '@/shared/counts'
import { discardCellEdits } from './saveCellEdits'
import { useRowChanges } from './useRowChanges'
import type { TableEditing } from './useTableEditing'

export const StagedEditsBar = ({ editing }: { editing: TableEditing }) => {
  const { cellEdits, fullName, handlePreviewSql, handleSaveChanges } = editing
  const saving = useRowChanges((changes) => changes.saving)
  if (cellEdits.length === 0) return null
  return (
    <section
      aria-label="Unsaved edits"
      className="flex min-h-9 shrink-0 flex-wrap items-center justify-end gap-1.5 border-line border-b bg-warm-soft py-1 dark:bg-pick pr-2.5 pl-3.5 text-sm"
    >
      <span className="size-1.5 rounded-full bg-warm" />
      <span role="status" className="grow font-medium tabular-nums">
        {countOf(cellEdits.length, 'unsaved edit')}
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
        onClick={() => handleSaveChanges(false)}
      >
        {saving ? 'Saving…' : 'Save Changes'}
      </Button>
    </section>
  )
}
