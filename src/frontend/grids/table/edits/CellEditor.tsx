import {
  type FocusEvent,
  type KeyboardEvent,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import { matchShortcut } from '@/frontend/shell/menu/matchShortcut'
import { roving } from '@/frontend/ui/roving'
import { isMac } from '@/frontend/ui/shortcut'
import type { CellValue } from '@/shared/data/cellValue'
import { formatCellRawText } from '@/shared/grid/rows/cellText'
import { acceptTyped } from './acceptTyped'
import { EditorBox, EditorButton, EditorField, type EditorPlace, NULL_SHORTCUT } from './EditorBox'
import { editorText, holdsBooleans, readBoolean, valueAfterEdit } from './editedValue'
import { markAsTypedIn } from './saveCellEdits'
import type { CellEditorState } from './useTableEditing'

interface CellEditorProps {
  cell: CellEditorState
  place: EditorPlace
  onCommit: (value: CellValue, autoSave: boolean) => void
  onClose: () => void
  /** Gives the focus back to the rows. */
  onLeave: () => void
}

const arrowRoving = roving('horizontal')

/** Holds its text by itself, so that a key draws nothing else. However it ends, only Escape drops the text. */
export const CellEditor = ({ cell, place, onCommit, onClose, onLeave }: CellEditorProps) => {
  const { target, column, loaded, shown } = cell
  const { name, dataType } = column
  const [text, setText] = useState(() => editorText(shown, dataType))
  const typed = () => valueAfterEdit(text, { dataType, loaded, shown })
  const box = useRef<HTMLFieldSetElement>(null)
  const hasEnded = useRef(false)

  const isChanged = text !== editorText(shown, dataType)
  const commit = async (value: CellValue, autoSave: boolean) => {
    const isTyped = isChanged && value !== null
    if (!isTyped || (await acceptTyped(text, column, loaded))) onCommit(value, autoSave)
  }

  const end = (value: CellValue | undefined, autoSave = false) => {
    if (hasEnded.current) return
    hasEnded.current = true
    if (box.current?.contains(document.activeElement)) onLeave()
    onClose()
    if (value !== undefined) void commit(value, autoSave)
  }

  useEffect(() => (isChanged ? markAsTypedIn(target) : undefined), [isChanged, target])

  const keepText = useEffectEvent(() => {
    if (!hasEnded.current && isChanged) void commit(typed(), false)
  })
  useLayoutEffect(() => {
    const first = box.current?.querySelector<HTMLElement>('textarea, button')
    first?.focus({ preventScroll: true })
    if (first instanceof HTMLTextAreaElement) first.select()
    return () => keepText()
  }, [])

  const onKeyDown = (event: KeyboardEvent) => {
    const { key, shiftKey, nativeEvent } = event
    // Enter and Escape choose among the suggestions of an input method.
    if (nativeEvent.isComposing) return
    if (key === 'Escape') end(undefined)
    else if (key === 'Tab') end(typed())
    else if (key === 'Enter' && !shiftKey && event.target instanceof HTMLTextAreaElement) end(typed(), true)
    else if (matchShortcut(event, NULL_SHORTCUT, isMac)) end(null)
    else return
    event.preventDefault()
  }

  const onBlur = ({ currentTarget, relatedTarget }: FocusEvent) => {
    // While the user looks something up in another window, the focus is still here.
    if (!currentTarget.contains(relatedTarget ?? document.activeElement)) end(typed())
  }

  const opposite = !readBoolean(text)
  return (
    <EditorBox ref={box} place={place} aria-label={`Edit ${name}`} onKeyDown={onKeyDown} onBlur={onBlur}>
      {holdsBooleans(dataType, loaded) ? (
        <div className="flex flex-1 justify-between" {...arrowRoving}>
          <EditorButton data-roving="0" onClick={() => end(opposite)}>
            Set {String(opposite)}
          </EditorButton>
          <EditorButton data-roving="0" onClick={() => end(null)}>
            NULL
          </EditorButton>
        </div>
      ) : (
        <>
          <EditorField
            aria-label={name}
            value={text}
            placeholder={isChanged ? undefined : formatCellRawText(shown)}
            onChange={(event) => setText(event.target.value)}
          />
          <EditorButton tabIndex={-1} title="Set cell to NULL" onClick={() => end(null)}>
            NULL
          </EditorButton>
        </>
      )}
    </EditorBox>
  )
}
