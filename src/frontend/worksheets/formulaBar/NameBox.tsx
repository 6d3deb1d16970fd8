/*
 * An input that doubles as a label. Until something is typed it shows the address of the
 * selection, and from then on it holds the typed text until it loses the focus. Enter reads the
 * text as a range or a cell and jumps there. Escape, or text that can't be read, only gives the
 * focus back to the sheet.
 */
import { useState } from 'react'
import { cx } from '@/frontend/ui/cx'
import { textBox } from '@/frontend/ui/textBox'
import { addressOf } from '@/frontend/worksheets/actions/scene'
import { type JumpTarget, jumpToAddress } from '@/frontend/worksheets/actions/selecting'
import { selectionOver } from '@/frontend/worksheets/session'
import { useSelectedRange, useWorksheet } from '@/frontend/worksheets/worksheetContext'
import { parseQualifiedCellRef, parseQualifiedRangeRef } from '@/shared/worksheets/references'

const readAddress = (text: string): JumpTarget | undefined => {
  const range = parseQualifiedRangeRef(text)
  // The range form is tried first, and only text that it rejects is read as a single cell.
  if (range) {
    const { anchor: start, focus: end } = selectionOver(range)
    return { sheetName: range.sheetName, start, end }
  }
  const cell = parseQualifiedCellRef(text)
  return cell && { sheetName: cell.sheetName, start: cell }
}

/** Shows the address of the selection, and selects a typed address. */
export const NameBox = () => {
  const { id, focusSheet } = useWorksheet()
  const addressLabel = addressOf(useSelectedRange())
  // Undefined means untouched. An emptied field holds an empty string, which `??` keeps, so the
  // address doesn't come back while the user is still typing.
  const [typed, setTyped] = useState<string>()
  return (
    <input
      aria-label="Cell reference name box"
      title="Active cell or range — type an address (e.g. A10 or E2:E20) and press Enter to jump"
      data-name-box=""
      value={typed ?? addressLabel}
      autoComplete="off"
      spellCheck={false}
      onChange={({ currentTarget }) => setTyped(currentTarget.value)}
      onFocus={({ currentTarget }) => currentTarget.select()}
      onBlur={() => setTyped(undefined)}
      onKeyDown={(event) => {
        // During composition Enter belongs to the input method, so it must not jump yet.
        if (event.nativeEvent.isComposing || (event.key !== 'Enter' && event.key !== 'Escape')) return
        event.preventDefault()
        const target = event.key === 'Enter' ? readAddress(event.currentTarget.value) : undefined
        if (target) jumpToAddress(id, target)
        focusSheet()
      }}
      className={cx(
        textBox.standard,
        'field-sizing-content h-6 min-w-21 max-w-48 shrink-0 px-1.5 text-center font-mono font-semibold text-sm',
      )}
    />
  )
}
