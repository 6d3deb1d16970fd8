import type { TableColumn } from '@/frontend/grids/table/tableColumns'
import { showToast } from '@/frontend/shell/toasts'
import { confirm } from '@/frontend/ui/overlay/confirm'
import type { CellValue } from '@/shared/data/cellValue'
import { explainMistyped } from '@/shared/typedValues'
import { coerceEditedValue, isAmbiguousNumber, kindOfMistyped } from './editedValue'

/** Refuses what only a window in another language would read, and asks where a number may be a thousand times smaller. */
export const acceptTyped = async (
  text: string,
  column: TableColumn,
  loaded?: CellValue,
): Promise<boolean> => {
  const typed = text.trim()
  const kind = kindOfMistyped(typed, column.dataType, loaded)
  if (kind) {
    showToast(`${column.name}: ${explainMistyped(typed, kind)}`, 'error')
    return false
  }
  if (!isAmbiguousNumber(text, column, loaded)) return true
  const whole = String(coerceEditedValue(text, column.dataType, loaded))
  const decimal = Number(typed).toLocaleString(undefined, { minimumFractionDigits: 3 })
  return confirm({
    title: `Does ${typed} mean ${whole}?`,
    text: `"${column.name}" can hold decimals too. For those, type ${decimal}.`,
    confirm: `Yes, ${whole}`,
  })
}
