import { CircleAlert, Pencil } from 'lucide-react'
import { useEffect, useEffectEvent } from 'react'
import { isEditableTarget } from '@/frontend/shell/isEditableTarget'
import { showToast } from '@/frontend/shell/toasts'
import { hasDraftRow } from '@/frontend/state/workbench/tableGrid/tableGridSession'
import { Button } from '@/frontend/ui/Button'
import { cx } from '@/frontend/ui/cx'
import { useLayers } from '@/frontend/ui/overlay/layers'
import { liftCorner } from '@/frontend/ui/overlay/Toasts'
import { Truncate } from '@/frontend/ui/Truncate'
import { countOf } from '@/shared/counts'
import { useRowChanges } from './useRowChanges'
import type { TableEditing } from './useTableEditing'

export const SAVE_ROW_ID = 'save-new-row'

/** Escape discards the draft, but only when nothing else has a use for the key. */
const useLastEscape = ({ editor, hasDraft, discardDraft }: TableEditing) => {
  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    if (event.key !== 'Escape' || event.defaultPrevented || event.repeat) return
    const isTaken =
      editor?.column ||
      isEditableTarget(event.target) ||
      useLayers.getState().some(({ kind }) => kind !== 'panel')
    if (!isTaken && discardDraft() && hasDraft) showToast('Discarded new row draft')
  })
  useEffect(() => {
    window.addEventListener('keydown', onKeyDown)
    return () => window.removeEventListener('keydown', onKeyDown)
  }, [])
}

/** Below the rows while a new one is typed. */
export const DraftBar = ({ editing }: { editing: TableEditing }) => {
  const fieldCount = useRowChanges(({ unsaved }) => Object.keys(unsaved.draftRow).length)
  const error = useRowChanges(({ draftFailure }) => draftFailure?.message)
  const isInserting = useRowChanges(({ unsaved }) => hasDraftRow(unsaved)) && fieldCount === 0
  useLastEscape(editing)
  if (fieldCount === 0 && !error && !isInserting && editing.editor?.kind !== 'draft') return null
  return (
    <section
      ref={liftCorner}
      aria-label="New row draft"
      className={cx(
        '@container flex h-9 shrink-0 items-center gap-1.5 border-line border-t pr-2.5 pl-3.5 text-sm',
        error ? 'bg-rose text-rose-fg' : 'bg-warm-soft dark:bg-pick',
      )}
    >
      {error ? <CircleAlert /> : <Pencil className="size-3 text-amber-fg" />}
      {error ? (
        <p role="alert" title={error} className="min-w-0 flex-1 select-text truncate font-medium">
          {error}
        </p>
      ) : (
        <Truncate className="flex-1">
          <b className="font-medium">New row draft · {countOf(fieldCount, 'field')} set</b>
          <span className="@max-3xl:hidden text-secondary">
            {' '}
            · Auto/Default columns evaluated by database
          </span>
        </Truncate>
      )}
      <Button size="small" disabled={isInserting} onClick={() => void editing.handlePreviewInsertSql(false)}>
        Preview SQL
      </Button>
      <Button size="small" disabled={isInserting} onClick={editing.discardDraft}>
        Discard
      </Button>
      <Button
        id={SAVE_ROW_ID}
        size="small"
        variant="primary"
        disabled={isInserting || !editing.canAddRow}
        onClick={editing.handleCommitNewRow}
      >
        {isInserting ? 'Saving…' : error ? 'Retry Save ↵' : 'Save Row ↵'}
      </Button>
    </section>
  )
}
