import type { ExplorerRow } from './explorerRow'

/** How far Page Up and Page Down go. */
const PAGE = 12

/** Where a key leads from the row at `at`; undefined when the key has nothing to do with moving. */
export const nextRow = (rows: readonly ExplorerRow[], at: number, key: string): number | undefined => {
  const last = rows.length - 1
  switch (key) {
    case 'ArrowDown':
      return Math.min(at + 1, last)
    case 'ArrowUp':
      return Math.max(at - 1, 0)
    case 'PageDown':
      return Math.min(at + PAGE, last)
    case 'PageUp':
      return Math.max(at - PAGE, 0)
    case 'Home':
      return 0
    case 'End':
      return last
    case 'ArrowRight':
      return rows[at]?.kind === 'section' && rows[at + 1]?.kind !== 'section' ? Math.min(at + 1, last) : at
    case 'ArrowLeft':
      return rows[at]?.kind === 'section'
        ? at
        : rows.findLastIndex((row, i) => i < at && row.kind === 'section')
    default:
      return undefined
  }
}
