type StatusTone = 'mint' | 'sky' | 'amber' | 'rose'

const STATUS_PILL_VALUES = new Map<string, StatusTone>([
  ['fulfilled', 'mint'],
  ['completed', 'mint'],
  ['active', 'mint'],
  ['paid', 'mint'],
  ['processing', 'sky'],
  ['in progress', 'sky'],
  ['shipped', 'sky'],
  ['pending', 'amber'],
  ['draft', 'amber'],
  ['review', 'amber'],
  ['cancelled', 'rose'],
  ['canceled', 'rose'],
  ['failed', 'rose'],
  ['overdue', 'rose'],
])

export const isStatusColumn = (columnName: string): boolean => /status|state/i.test(columnName)

/** The tone of the pill that a status word is drawn in, whatever its letter case. */
export const statusTone = (text: string): StatusTone | undefined => STATUS_PILL_VALUES.get(text.toLowerCase())
