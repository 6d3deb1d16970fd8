/*
 * Draws the fields for a calculated column and supplies the values they start with. The form keeps
 * no state: each edit hands `onChange` a complete new column, with the other fields copied from
 * `column`, and the owner must pass it back in for the edit to be seen.
 */
import { Field } from '@/frontend/ui/Field'
import { Select } from '@/frontend/ui/overlay/Select'
import { TextField } from '@/frontend/ui/TextField'
import type { NumberFormat } from '@/shared/worksheets/cellFormat'
import type { OpenSheet } from '@/shared/worksheets/openWorkbook'
import { type CalculatedColumn, proposeFormula } from './actions/modeling'

/**
 * Reads the sheet at the time of the call for its formula, so an owner that wants to keep the
 * user's input calls it once and not on each render.
 */
export const newCalculatedColumn = (sheet: OpenSheet): CalculatedColumn => ({
  headerName: 'Calculated',
  formula: proposeFormula(sheet),
  numberFormat: 'general',
})

/**
 * The `value` goes into the column; the label is for display and can change freely.
 */
const DISPLAY_FORMATS: readonly { value: NumberFormat; label: string }[] = [
  { value: 'general', label: 'General' },
  { value: 'currency', label: 'Currency ($#,##0.00)' },
  { value: 'percent', label: 'Percent (0.0%)' },
  { value: 'number', label: 'Number (#,##0.00)' },
  { value: 'integer', label: 'Whole Number (#,##0)' },
]

interface CalculatedColumnFormProps {
  headerLabel: string
  column: CalculatedColumn
  onChange: (column: CalculatedColumn) => void
}

/** The fields alone: the toolbar's panel and the dialog bring their own buttons. */
export const CalculatedColumnForm = ({ headerLabel, column, onChange }: CalculatedColumnFormProps) => (
  <div className="grid gap-3">
    <Field label={headerLabel}>
      <TextField
        placeholder="Gross Margin $"
        value={column.headerName}
        onChange={(headerName) => onChange({ ...column, headerName })}
      />
    </Field>
    <Field label="Row 2 Formula (auto-fills down)">
      <TextField
        className="font-mono"
        placeholder="=E2-F2"
        value={column.formula}
        onChange={(formula) => onChange({ ...column, formula })}
      />
    </Field>
    <Field label="Display Format">
      <Select
        options={DISPLAY_FORMATS}
        value={column.numberFormat}
        onChange={(numberFormat) => onChange({ ...column, numberFormat })}
      />
    </Field>
  </div>
)
