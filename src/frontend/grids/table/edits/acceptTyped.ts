import type { TableColumn } from '@/frontend/grids/table/tableColumns'
import type { TypedDoubt } from '@/frontend/state/workbench/tableGrid/tableGridSession'
import { confirm } from '@/frontend/ui/overlay/confirm'
import { explainMistyped } from '@/shared/typedValues'
import { type ColumnValues, coerceEditedValue, isAmbiguousNumber, kindOfMistyped } from './editedValue'

/** For what only a window in another language would read, and for a number that may be a thousand times smaller. */
export const findDoubt = (
  text: string,
  column: TableColumn,
  values: ColumnValues,
): TypedDoubt | undefined => {
  const { name, dataType } = column
  const typed = text.trim()
  const kind = kindOfMistyped(typed, dataType, values)
  if (kind) return { typed, message: explainMistyped(typed, kind) }
  if (!isAmbiguousNumber(typed, column, values)) return undefined
  const decimal = Number(typed).toLocaleString(undefined, { minimumFractionDigits: 3 })
  return {
    typed,
    message: `"${name}" can hold decimals too. For those, type ${decimal}.`,
    meaning: String(coerceEditedValue(typed, dataType, values)),
  }
}

/** Asks which of two numbers is meant. */
export const acceptTyped = async ({ typed, message, meaning }: TypedDoubt): Promise<boolean> =>
  meaning !== undefined &&
  confirm({ title: `Does ${typed} mean ${meaning}?`, text: message, confirm: `Yes, ${meaning}` })
