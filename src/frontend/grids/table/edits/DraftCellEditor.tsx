import { type KeyboardEvent, useLayoutEffect, useRef, useState } from 'react'
import type { TableColumn } from '@/frontend/grids/table/tableColumns'
import { matchShortcut } from '@/frontend/shell/menu/matchShortcut'
import type { DraftCellState } from '@/frontend/state/workbench/tableGrid/tableGridSession'
import { isMac, shortcutText } from '@/frontend/ui/shortcut'
import { SAVE_ROW_ID } from './DraftBar'
import { draftCellOf, placeholderOf } from './draftRow'
import { EditorBox, EditorButton, EditorField, type EditorPlace, NULL_SHORTCUT } from './EditorBox'
import { holdsBooleans } from './editedValue'
import { setDraftCell } from './insertDraftRow'
import { useRowChanges } from './useRowChanges'
import type { TableEditing } from './useTableEditing'

interface DraftCellEditorProps {
  column: TableColumn
  place: EditorPlace
  editing: TableEditing
  /** Gives the focus back to the rows. */
  onLeave: () => void
}

const ARROW_STEPS: Record<string, number> = { ArrowLeft: -1, ArrowRight: 1 }

/** The open cell of the new row. Every key goes straight into the draft. */
export const DraftCellEditor = ({ column, place, editing, onLeave }: DraftCellEditorProps) => {
  const { name, nullable, defaultValue } = column
  const { fullName, editor, draftColumns, hasDraft } = editing
  const cell = useRowChanges(({ unsaved }) => draftCellOf(unsaved.draftRow, name))
  const isFailed = useRowChanges(({ draftFailure }) => draftFailure?.columns.includes(name))
  const record = (state: DraftCellState | undefined) => setDraftCell(fullName, name, state)
  const box = useRef<HTMLFieldSetElement>(null)
  const controls = () => [...(box.current?.querySelectorAll<HTMLElement>('textarea, button') ?? [])]

  const [isBoolean] = useState(() => holdsBooleans(column.dataType, editing.valuesOf(column)))
  const [opened, setOpened] = useState({ editor, cell })
  if (opened.editor !== editor) setOpened({ editor, cell })
  // biome-ignore lint/correctness/useExhaustiveDependencies: an open cell that is asked for again takes the focus again
  useLayoutEffect(() => {
    const [first] = controls()
    first?.focus({ preventScroll: true })
    if (first instanceof HTMLTextAreaElement) first.select()
  }, [editor])

  const moveNewRowFocus = (step: number) => {
    const next = draftColumns[draftColumns.findIndex((other) => other.name === name) + step]
    if (!next && step < 0) return
    if (!next) document.getElementById(SAVE_ROW_ID)?.focus()
    editing.focusNewRowColumn(next)
  }

  const onKeyDown = (event: KeyboardEvent) => {
    const { key, shiftKey, target } = event
    if (event.nativeEvent.isComposing) return
    const step = ARROW_STEPS[key]
    if (key === 'Tab') moveNewRowFocus(shiftKey ? -1 : 1)
    else if (key === 'Enter' && !(shiftKey && target instanceof HTMLTextAreaElement)) {
      if (hasDraft) editing.handleCommitNewRow()
    } else if (key === 'Escape') {
      record(opened.cell)
      onLeave()
      editing.closeEditor()
    } else if (nullable && matchShortcut(event, NULL_SHORTCUT, isMac)) record({ mode: 'null' })
    else if (step && target instanceof HTMLButtonElement)
      controls()[controls().indexOf(target) + step]?.focus()
    else return
    event.preventDefault()
  }

  const raw = cell?.mode === 'value' ? cell.raw : ''
  return (
    <EditorBox ref={box} place={place} isFailed={isFailed} aria-label={`New ${name}`} onKeyDown={onKeyDown}>
      {isBoolean ? (
        ['true', 'false'].map((choice) => (
          <EditorButton
            key={choice}
            aria-pressed={raw === choice}
            onClick={() => record({ mode: 'value', raw: choice })}
          >
            {choice}
          </EditorButton>
        ))
      ) : (
        <EditorField
          aria-label={name}
          aria-invalid={isFailed}
          value={raw}
          placeholder={cell?.mode === 'null' ? 'NULL' : placeholderOf(column)}
          onChange={(event) => record({ mode: 'value', raw: event.target.value })}
        />
      )}
      {nullable && (
        <EditorButton
          title={isBoolean ? undefined : `Set explicit NULL (${shortcutText(NULL_SHORTCUT)})`}
          aria-pressed={cell?.mode === 'null'}
          onClick={() => record({ mode: 'null' })}
        >
          NULL
        </EditorButton>
      )}
      {defaultValue !== undefined && cell && (
        <EditorButton
          aria-label="Reset to DB default"
          title={isBoolean ? 'Reset to DB default' : `Reset to DB default (${defaultValue})`}
          onClick={() => {
            controls()[0]?.focus({ preventScroll: true })
            record(undefined)
          }}
        >
          ↺
        </EditorButton>
      )}
    </EditorBox>
  )
}
