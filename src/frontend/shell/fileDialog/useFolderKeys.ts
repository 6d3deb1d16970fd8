import type { KeyboardEvent, RefObject } from 'react'
import type { FolderEntry } from '@/bridge/shell'
import { rowHeight } from './FileRow'
import type { FolderStore } from './folderStore'

interface FolderKeys {
  folder: FolderStore
  list: RefObject<HTMLElement | null>
  /** The field that narrows the list: the keys that move through rows work there too. */
  search: RefObject<HTMLElement | null>
  onOpen: (entry: FolderEntry) => void
  onGoUp: () => void
  onEditPath: () => void
}

const ownsLetters = (target: EventTarget) =>
  target instanceof Element && target.matches('input, [role=combobox]')

/** The row that a key leads to from row `at` (-1: none yet); undefined where the key means nothing to a list. */
const rowAfterKey = (key: string, at: number, count: number, page: number): number | undefined => {
  const moves: Record<string, number> = {
    ArrowUp: at < 0 ? count : at - 1,
    ArrowDown: at + 1,
    PageUp: at - page,
    PageDown: at + page,
    Home: 0,
    End: count - 1,
  }
  const wanted = moves[key]
  return wanted === undefined || count === 0 ? undefined : Math.max(0, Math.min(wanted, count - 1))
}

/** The keyboard of a file dialog, for the element around its places, path and list. */
export const useFolderKeys = ({ folder, list, search, onOpen, onGoUp, onEditPath }: FolderKeys) => {
  /** Returns whether the key was for the rows. */
  const onRowKey = (event: KeyboardEvent, command: boolean) => {
    const { rows, selected, status, select } = folder.getState()
    const inSearch = event.target === search.current
    // The rows are still those of the folder that was left.
    if (status.kind === 'loading') return !inSearch && event.key === 'Enter'
    const at = rows.findIndex(({ path }) => path === selected)
    const row = rows[at]
    if (event.key === 'Enter' && !command) {
      if (row) onOpen(row)
      return true
    }
    // Else the browser would select all texts of the dialog.
    if (!inSearch && event.key === 'a' && command) return true
    if (inSearch && (event.key === 'Home' || event.key === 'End')) return false
    const page = Math.floor((list.current?.clientHeight ?? 0) / rowHeight) - 1
    const next = rows[rowAfterKey(event.key, at, rows.length, page) ?? -1]
    if (next) select(next.path)
    return next !== undefined
  }

  return (event: KeyboardEvent) => {
    const { key, altKey, ctrlKey, metaKey, target } = event
    if (event.defaultPrevented || event.nativeEvent.isComposing) return
    const command = ctrlKey || metaKey
    const isLetter = key.length === 1 && key !== ' ' && !altKey && !command
    if (altKey && key === 'ArrowUp') onGoUp()
    else if (command && key === 'l') onEditPath()
    else if (ctrlKey && key === 'h') folder.getState().narrow({ showHidden: !folder.getState().showHidden })
    else if (!ownsLetters(target) && key === 'Backspace') onGoUp()
    else if (!ownsLetters(target) && (isLetter || (command && key === 'v'))) {
      // The field then gets the letter, or the pasted text, by itself.
      search.current?.focus()
      return
    } else if (altKey || (target !== list.current && target !== search.current) || !onRowKey(event, command))
      return
    event.preventDefault()
  }
}
