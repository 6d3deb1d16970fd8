/*
 * Draws one input over the active or edited cell and swaps its props between two modes. While idle
 * it is transparent and empty, and its handlers send keys, clipboard events and the menu key to
 * the grid's actions. The first typed text starts an edit in the scene, and the same element then
 * gets the props of the draft field. An edit in the formula bar counts as idle here.
 */
import { type ClipboardEvent, type ComponentProps, type KeyboardEvent, useEffect, useRef } from 'react'
import { cx } from '@/frontend/ui/cx'
import type { Point } from '@/frontend/ui/overlay/place'
import { copySelection, pasteClipboard } from '@/frontend/worksheets/actions/clipboard'
import { startCellEdit } from '@/frontend/worksheets/actions/editing'
import { clearSelection } from '@/frontend/worksheets/actions/formatting'
import { redo, undo } from '@/frontend/worksheets/actions/mutateWorkbook'
import { toOneLine } from '@/frontend/worksheets/oneLine'
import { useDraftField } from '@/frontend/worksheets/useDraftField'
import { isEditInBar, useScene, useWorksheet } from '@/frontend/worksheets/worksheetContext'
import { clamp } from '@/shared/clamp'
import { isFormulaText } from '@/shared/worksheets/cellInput'
import { coordToA1 } from '@/shared/worksheets/references'
import { handleGridKeyDown, selectAll } from './gridKeys'
import { boxOnScreen, type GridLayout, type GridSpot, headHeight, WS_ROW_GUTTER_WIDTH } from './gridLayout'

interface CellFieldProps {
  layout: GridLayout
  /** The element ids of the grid and of its active cell. */
  gridId: string
  activeId: string
  /**
   * The point is in viewport pixels, as getBoundingClientRect gives them.
   */
  onOpenMenu: (spot: GridSpot, at: Point) => void
}

/** The Edit menu's commands, as a text field receives them. */
const MENU_COMMANDS: Partial<Record<string, (id: string) => void>> = {
  historyUndo: undo,
  historyRedo: redo,
  deleteContentForward: clearSelection,
}

/**
 * The only text field of the grid. Hidden on the active cell, it takes the keys, the clipboard and the first
 * typed text, even from an input method. Then it becomes the editor, so that no key is lost. It stays in
 * view, and keeps the focus, when its cell scrolls away.
 */
export const CellField = ({ layout, gridId, activeId, onOpenMenu }: CellFieldProps) => {
  const { id, cellField, focusSheet } = useWorksheet()
  const editing = useScene((scene) => (isEditInBar(scene) ? null : scene.session.editing))
  const anchor = useScene(({ session }) => session.anchor)
  const draftField = useDraftField(cellField, editing)
  // Set on keydown and read on paste, because a paste event doesn't tell which modifier keys are
  // held. Nothing drawn depends on it, so a ref is enough.
  const wantsValuesOnly = useRef(false)
  const isIdle = editing === null

  // Bound only while idle, so that during an edit these requests don't reach the grid's commands
  // from here.
  useEffect(() => {
    const field = cellField.current
    if (!field || !isIdle) return
    const onRequest = (event: InputEvent) => {
      const command = MENU_COMMANDS[event.inputType]
      // Only the listed input types are stopped. Plain typing passes through to onChange, which
      // starts the edit.
      if (command) event.preventDefault()
      command?.(id)
    }
    // The controller itself serves as the options object, since addEventListener reads its
    // `signal` property. One abort removes both listeners.
    const listening = new AbortController()
    field.addEventListener('beforeinput', onRequest, listening)
    field.addEventListener('selectall', () => selectAll(id), listening)
    return () => listening.abort()
  }, [cellField, id, isIdle])

  const copy = (isCut: boolean) => (event: ClipboardEvent) => {
    // Without this the browser would go on to copy from the field itself, which is empty while
    // idle.
    event.preventDefault()
    void copySelection(id, isCut)
  }

  const keysOfGrid: ComponentProps<'input'> = {
    autoComplete: 'off',
    spellCheck: false,
    'aria-controls': gridId,
    'aria-activedescendant': activeId,
    onFocus: focusSheet,
    // The idle field is empty, so its value here is just the new text, and the edit starts with
    // that as its draft.
    onChange: ({ currentTarget }) => startCellEdit(id, anchor, currentTarget.value),
    onKeyDown: (event: KeyboardEvent) => {
      // Shift with Insert is a plain paste.
      wantsValuesOnly.current = event.shiftKey && (event.ctrlKey || event.metaKey)
      // Keys that the grid doesn't handle keep their default action, and so can type into the
      // field.
      if (!event.nativeEvent.isComposing && handleGridKeyDown(id, event)) event.preventDefault()
    },
    onKeyUp: () => {
      wantsValuesOnly.current = false
    },
    onCopy: copy(false),
    onCut: copy(true),
    onPaste: (event) => {
      event.preventDefault()
      void pasteClipboard(id, {
        text: event.clipboardData.getData('text/plain'),
        valuesOnly: wantsValuesOnly.current,
      })
    },
    // The menu key.
    onContextMenu: (event) => {
      event.preventDefault()
      const { left, bottom } = event.currentTarget.getBoundingClientRect()
      onOpenMenu({ kind: 'cell', ...anchor }, { x: left, y: bottom })
    },
  }

  // The edited cell goes before the anchor, which can be another cell.
  const cell = editing?.editCoord ?? anchor
  const address = coordToA1(cell.row, cell.col)
  const box = boxOnScreen(layout, cell)
  const head = headHeight(layout.frozenRows)
  // The inner maximum keeps the upper limit from falling below the lower one when a column is
  // wider than the view: with a width of 400 and a box of 500 the limit would be -100, so the
  // gutter's width is used.
  const left = clamp(box.left, WS_ROW_GUTTER_WIDTH, Math.max(WS_ROW_GUTTER_WIDTH, layout.width - box.width))
  // A frozen row keeps its place. Any other is held between the head and the lower edge: with a
  // head of 72, a height of 600 and a box of 24, top stays within 72 and 648.
  const top = cell.row < layout.frozenRows ? box.top : clamp(box.top, head, head + layout.height - box.height)
  return (
    <div
      style={{ left: left - 2, top: top - 2 }}
      className={cx('absolute flex', isIdle && 'pointer-events-none opacity-0')}
    >
      {!isIdle && (left !== box.left || top !== box.top) && (
        <span className="absolute bottom-full rounded-t-sm bg-accent px-1.5 font-mono font-semibold text-2xs text-accent-fg">
          {address}
        </span>
      )}
      <input
        ref={cellField}
        aria-label={isIdle ? `Cell ${address}` : `Edit cell ${address}`}
        data-idle={isIdle || undefined}
        value={toOneLine(editing?.draftText ?? '')}
        style={{ minWidth: box.width + 3, maxWidth: layout.width - left + 2, height: box.height + 3 }}
        className={cx(
          'field-sizing-content rounded-[2px] border-2 border-accent bg-surface px-2 text-sm shadow-card outline-none',
          editing && isFormulaText(editing.draftText) && 'font-mono',
        )}
        {...(isIdle ? keysOfGrid : draftField)}
      />
    </div>
  )
}
