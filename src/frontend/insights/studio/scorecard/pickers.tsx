/*
 * Dropdowns for choosing a table, a column or an aggregation while a metric is defined. They hold
 * no value of their own: the caller passes `value` and learns of a choice through `onChange`, and
 * the remaining props go straight to the control.
 */
import { useMemo } from 'react'
import type { Option } from '@/frontend/ui/option'
import { Combobox } from '@/frontend/ui/overlay/Combobox'
import { Select } from '@/frontend/ui/overlay/Select'
import type { CatalogColumn, CatalogTable } from '@/shared/data/schemaCatalog'
import type { Aggregation } from '@/shared/insights/aggregation'

/** A stored name that is no longer on offer stays in view. */
interface PickerProps<Value = string> {
  /** Needed unless a `Field` around the control has a label. */
  label?: string
  value: Value
  onChange: (value: Value) => void
}

interface TablePickerProps extends Omit<PickerProps, 'onChange'> {
  tables: readonly CatalogTable[]
  showsKind?: boolean
  onChange: (table: CatalogTable) => void
}

export const TablePicker = ({ tables, showsKind, onChange, ...picker }: TablePickerProps) => {
  // Rebuilt only when the list or the flag changes, so callers should pass a stable `tables`
  // array.
  const options = useMemo(
    () =>
      tables.map(({ fullName, kind }) => ({
        value: fullName,
        label: showsKind ? `${fullName} (${kind})` : fullName,
      })),
    [tables, showsKind],
  )
  // The control knows only names, so the table is looked up again. Picking the current table, or a
  // name not in the list, reports nothing.
  const pick = (name: string) => {
    const table = tables.find(({ fullName }) => fullName === name)
    if (table && name !== picker.value) onChange(table)
  }
  return <Combobox options={options} onChange={pick} {...picker} />
}

interface ColumnPickerProps extends PickerProps {
  columns: readonly (Pick<CatalogColumn, 'name'> & { dataType?: string })[]
  /** The label of the empty choice. */
  none: string
  showsType?: boolean
}

/**
 * The empty choice has the value '', so callers get '' and not undefined. A stored column that
 * isn't listed shows through the placeholder.
 */
export const ColumnPicker = ({ columns, none, showsType, ...picker }: ColumnPickerProps) => (
  <Select
    options={[
      { value: '', label: none },
      ...columns.map(({ name, dataType }) => ({
        value: name,
        label: showsType && dataType ? `${name} (${dataType})` : name,
      })),
    ]}
    placeholder={picker.value}
    {...picker}
  />
)

/**
 * The type checks each value but not that the list is complete, so a new aggregation has to be
 * added here by hand.
 */
const AGG_OPTIONS: Option<Aggregation>[] = [
  { value: 'SUM', label: 'SUM' },
  { value: 'AVG', label: 'AVG' },
  { value: 'COUNT', label: 'COUNT' },
  { value: 'COUNT_DISTINCT', label: 'COUNT DISTINCT' },
  { value: 'MIN', label: 'MIN' },
  { value: 'MAX', label: 'MAX' },
]

export const AggregationPicker = (picker: PickerProps<Aggregation>) => (
  <Select options={AGG_OPTIONS} placeholder={picker.value} {...picker} />
)
