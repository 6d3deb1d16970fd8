/*
 * Collects the fields of a new column and turns them into an add_column change. The values live in
 * a kept form; on each render they are read from there, made into a change description and passed
 * to useSchemaChange, whose result ChangePanel shows as statement, errors and buttons. Each
 * control writes back just its own field through kept.change.
 */
import { useInspectedSource } from '@/frontend/schema/useInspectedSource'
import { Checkbox } from '@/frontend/ui/Checkbox'
import { Field } from '@/frontend/ui/Field'
import { Select } from '@/frontend/ui/overlay/Select'
import { TextField } from '@/frontend/ui/TextField'
import type { CatalogTable } from '@/shared/data/schemaCatalog'
import { ChangePanel, ERRORS_ID } from './ChangePanel'
import { CUSTOM_TYPE_SENTINEL, getColumnTypePresets } from './columnTypes'
import { isNameTaken } from './isNameTaken'
import { useKeptForm } from './useKeptForm'
import { useSchemaChange } from './useSchemaChange'

interface AddColumnPanelProps {
  table: CatalogTable
  onClose: () => void
}

export const AddColumnPanel = ({ table, onClose }: AddColumnPanelProps) => {
  const presets = getColumnTypePresets(useInspectedSource().dialect)
  // The first preset is the starting type, which is why the list must have at least one entry. The
  // column starts as nullable.
  const kept = useKeptForm(table, 'addColumn', {
    columnName: '',
    selectedPreset: presets[0],
    customType: '',
    defaultValue: '',
    nullable: true,
  })
  const { columnName, selectedPreset, customType, defaultValue, nullable } = kept.form

  // Trimmed for the change, the messages and the duplicate check, while the field keeps what was
  // typed: trimming there would swallow a blank as it is entered.
  const name = columnName.trim()
  const isCustom = selectedPreset === CUSTOM_TYPE_SENTINEL
  // With the custom choice the typed text is the data type, so entering DECIMAL(18, 4) sends that
  // and not the sentinel. A default of blanks alone is left out of the change; any other goes in
  // as typed, surrounding blanks included.
  const change = useSchemaChange(
    table,
    {
      kind: 'add_column',
      columnName: name,
      dataType: isCustom ? customType : selectedPreset,
      nullable,
      ...(defaultValue.trim() && { defaultValue }),
    },
    {
      done: `Added column "${name}" to ${table.fullName}`,
      refused: 'Failed to add column.',
      failed: 'Failed to execute ALTER TABLE.',
      taken: isNameTaken(name, table.columns) && `Column "${name}" already exists on ${table.fullName}.`,
    },
    onClose,
    kept.isKept,
  )

  // Choosing another preset does not count as touched, nor do blanks alone in the name, since the
  // trimmed name is compared.
  const isTouched = name !== '' || customType !== '' || defaultValue !== '' || !nullable
  // An untouched form shows no errors. Once touched, the complaint about a missing name is still
  // held back, so someone who starts with the default value does not see it. The filter compares
  // the whole message text: if its wording changes at the source, it must change here too.
  const errors = isTouched
    ? change.errors.filter((error) => name !== '' || error !== 'Column name is required.')
    : []

  const options = presets.map((preset) => ({ value: preset, label: preset }))
  return (
    <ChangePanel
      title={`Add Column to ${table.fullName}`}
      closeLabel="Close Add Column panel"
      change={change}
      errors={errors}
      placeholder="-- Enter a valid column name and data type to preview ALTER TABLE SQL"
      statement="ALTER TABLE"
      sqlTabTitle={`Alter_${table.name}`}
      action="Apply ALTER TABLE"
      progress="Applying…"
    >
      <div className="grid items-start gap-3 @2xl:grid-cols-[4fr_4fr_3fr_auto]">
        <Field label="Column Name">
          <TextField
            data-autofocus
            className="font-mono"
            placeholder="e.g. loyalty_tier"
            value={columnName}
            onChange={(typed) => kept.change({ columnName: typed })}
            aria-invalid={errors.length > 0 || undefined}
            aria-describedby={errors.length > 0 ? ERRORS_ID : undefined}
          />
        </Field>
        <div className="grid gap-1.5">
          <Field label="Data Type">
            <Select
              options={[...options, { value: CUSTOM_TYPE_SENTINEL, label: 'Custom…' }]}
              value={selectedPreset}
              onChange={(preset) => kept.change({ selectedPreset: preset })}
            />
          </Field>
          {isCustom && (
            <TextField
              aria-label="Custom data type"
              className="font-mono"
              placeholder="e.g. DECIMAL(18, 4)"
              value={customType}
              onChange={(typed) => kept.change({ customType: typed })}
            />
          )}
        </div>
        <Field label="Default Value">
          <TextField
            placeholder={nullable ? 'Optional (e.g. 0)' : 'Required for SQLite'}
            value={defaultValue}
            onChange={(typed) => kept.change({ defaultValue: typed })}
          />
        </Field>
        <Field label="Nulls">
          <div className="flex h-7 items-center" title="Allow NULL values in this column">
            <Checkbox checked={nullable} onChange={(allowed) => kept.change({ nullable: allowed })}>
              NULL
            </Checkbox>
          </div>
        </Field>
      </div>
    </ChangePanel>
  )
}
