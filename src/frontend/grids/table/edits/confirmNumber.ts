/*
 * Words the question about a number with two readings, the whole one and the one with decimals.
 */
import type { TableColumn } from '@/frontend/grids/table/tableColumns'
import { confirm } from '@/frontend/ui/overlay/confirm'
import type { CellValue } from '@/shared/data/cellValue'
import { coerceEditedValue, isAmbiguousNumber } from './editedValue'

/** Asks where a typed number may be a thousand times smaller than it is read. */
export const confirmNumber = async (
  text: string,
  column: TableColumn,
  loaded?: CellValue,
): Promise<boolean> => {
  // A text that isn't ambiguous resolves to true without a dialog.
  if (!isAmbiguousNumber(text, column, loaded)) return true
  const typed = text.trim()
  const whole = String(coerceEditedValue(text, column.dataType, loaded))
  // Number takes the point for a decimal sign. In a German window "90.000" becomes 90 here and is
  // written as "90,000", the form to type for the smaller number.
  const decimal = Number(typed).toLocaleString(undefined, { minimumFractionDigits: 3 })
  return confirm({
    title: `Does ${typed} mean ${whole}?`,
    text: `"${column.name}" can hold decimals too. For those, type ${decimal}.`,
    confirm: `Yes, ${whole}`,
  })
}
