import { wordsOf } from '@/shared/wordsOf'
import type { GridNumberOptions } from './gridNumberOptions'
import { shouldSuppressNumberGrouping } from './shouldSuppressNumberGrouping'
import { isIntegerSqlType, isMonetarySqlType } from './sqlTypes'
import { tokenizeColumnName } from './tokenizeColumnName'

const CURRENCY_TOKENS = new Set(
  wordsOf(`
    price revenue cost salary balance subtotal amount wage payroll fee tuition profit margin spend budget
    payment refund payout deposit withdrawal
  `),
)
const NON_CURRENCY_QUALIFIER_TOKENS = new Set(
  wordsOf(`
    count cnt qty quantity rows items units pct percent percentage ratio rate rank tier level index score
    points
  `),
)

/** Whether the column's numbers always show their cents. The caller has already ruled out labels. */
const isCurrencyGridColumn = (columnName: string, dataType: string | undefined): boolean => {
  if (isMonetarySqlType(dataType)) return true
  if (isIntegerSqlType(dataType)) return false
  const tokens = tokenizeColumnName(columnName)
  return (
    tokens.some((token) => CURRENCY_TOKENS.has(token)) &&
    !tokens.some((token) => NON_CURRENCY_QUALIFIER_TOKENS.has(token))
  )
}

/** `raw` numbers are labels, `currency` ones always show their cents. */
export type GridNumberStyle = 'raw' | 'currency' | 'grouped'

const styles = new Map<string, GridNumberStyle>()
const MAX_KNOWN_STYLES = 5000

/** Called for every cell, so the result for each column is kept. */
export const gridNumberStyle = (columnName: string, options: GridNumberOptions): GridNumberStyle => {
  const { dataType, isPrimaryKey, isForeignKey, isIdentity } = options
  const key = [isPrimaryKey, isForeignKey, isIdentity, dataType, columnName].join('\n')
  const known = styles.get(key)
  if (known) return known
  const style = shouldSuppressNumberGrouping(columnName, options)
    ? 'raw'
    : isCurrencyGridColumn(columnName, dataType)
      ? 'currency'
      : 'grouped'
  if (styles.size >= MAX_KNOWN_STYLES) styles.clear()
  styles.set(key, style)
  return style
}
