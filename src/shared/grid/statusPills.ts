export type StatusTone = 'mint' | 'sky' | 'amber' | 'rose'

const STATUS_WORDS: [StatusTone, string[]][] = [
  ['mint', ['fulfilled', 'completed', 'active', 'paid']],
  ['sky', ['processing', 'in progress', 'shipped']],
  ['amber', ['pending', 'draft', 'review']],
  ['rose', ['cancelled', 'canceled', 'failed', 'overdue']],
]

export const isStatusColumn = (columnName: string): boolean => /status|state/i.test(columnName)

/** The tone of the pill that a status word is drawn in, whatever its letter case. */
export const statusTone = (text: string): StatusTone | undefined =>
  STATUS_WORDS.find(([, words]) => words.includes(text.toLowerCase()))?.[0]
