/*
 * Draws the pickers of the template that joins a table of actual figures with a table of targets.
 * It keeps no state: the choices come in as a prop, and each edit goes out through onChange as a
 * whole new object. A new table on one side is guessed with the other side in view, so a single
 * pick can fill several fields. Picking the actual value column also sets its aggregation and
 * looks for a matching target column, in the same change.
 */
import { bindTo } from '@/frontend/insights/bindTo'
import { AggregationPicker, ColumnPicker, TablePicker } from '@/frontend/insights/studio/scorecard/pickers'
import { Checkbox } from '@/frontend/ui/Checkbox'
import { Field } from '@/frontend/ui/Field'
import { Select } from '@/frontend/ui/overlay/Select'
import type { CatalogColumn } from '@/shared/data/schemaCatalog'
import { sortDatesFirst, sortLabelsFirst, sortMeasuresFirst } from '@/shared/insights/scorecard/columnOrders'
import { guessAggregation } from '@/shared/insights/scorecard/guessFigures'
import { findTable, type JoinChoices } from './builderChoices'
import { ALL_TIME, FormSection, POP_PRESETS, type TemplateFormProps } from './formParts'
import { guessFactSide, guessTargetSide, matchTarget } from './guessChoices'

/**
 * All time is offered here because the fact date is optional. The select stays disabled until a
 * fact date column is picked, as a window needs a date to apply to.
 */
const WINDOWS = [ALL_TIME, ...POP_PRESETS]

const card = 'grid grid-cols-6 gap-3 rounded-xl border border-line bg-subtle p-3'
/**
 * Half of the card's six columns, so two such fields share a row. The value column and its
 * aggregation split a row 4 + 2 instead.
 */
const half = 'col-span-3'

/**
 * Keeps the keys that end in "Column", so pick can't be given a member of another kind:
 * 'factKeyColumn' fits, 'factAggregation' doesn't.
 */
type ColumnKey = Extract<keyof JoinChoices, `${string}Column`>

export const JoinForm = ({ tables, dialect, choices, onChange }: TemplateFormProps<JoinChoices>) => {
  const facts = findTable(tables, choices.factTableFullName)
  const targets = findTable(tables, choices.targetTableFullName)
  // The list is empty until a target table is found in the catalog, which lets the target pickers
  // be drawn without columns.
  const { columns = [] } = targets ?? {}
  // Fields that depend on each other have to go into one patch. Two calls in a row would both
  // start from the choices of this render, and the second would undo the first.
  const change = (patch: Partial<JoinChoices>) => onChange({ ...choices, ...patch })
  const bind = bindTo(choices, change)
  // Suits a column whose change affects no other field. The actual value column is written out
  // below because it has to change three members at once.
  const pick = (label: string, key: ColumnKey, none: string, columns: readonly CatalogColumn[]) => (
    <Field label={label} className={half}>
      <ColumnPicker none={none} columns={columns} {...bind(key)} />
    </Field>
  )
  return (
    <>
      <FormSection title="1. Fact Table (Actuals)">
        <div className={card}>
          <Field label="Fact Table" className={half}>
            <TablePicker
              tables={tables}
              value={choices.factTableFullName}
              onChange={(table) => change(guessFactSide(table, targets, dialect))}
            />
          </Field>
          {pick('Join Key Column', 'factKeyColumn', 'Select key…', sortLabelsFirst(facts?.columns))}
          <Field label="Actual Value Column" className="col-span-4">
            <ColumnPicker
              none="Select column…"
              columns={sortMeasuresFirst(facts?.columns)}
              value={choices.factValueColumn}
              onChange={(column) =>
                change({
                  factValueColumn: column,
                  factAggregation: guessAggregation(facts?.columns, column),
                  targetValueColumn: matchTarget(column, targets, choices),
                })
              }
            />
          </Field>
          <Field label="Aggregation" className="col-span-2">
            <AggregationPicker {...bind('factAggregation')} />
          </Field>
          {pick('Date Column (optional)', 'factDateColumn', 'None', sortDatesFirst(facts?.columns))}
          <Field label="Period Window" className={half}>
            <Select options={WINDOWS} disabled={!choices.factDateColumn} {...bind('periodPreset')} />
          </Field>
        </div>
      </FormSection>
      <FormSection title="2. Target / Budget Table">
        <div className={card}>
          <Field label="Target Table" className={half}>
            <TablePicker
              tables={tables}
              value={choices.targetTableFullName}
              onChange={(table) => change(guessTargetSide(facts, table, dialect))}
            />
          </Field>
          {pick('Target Join Key', 'targetKeyColumn', 'Select key…', sortLabelsFirst(columns))}
          {pick('Target Value Column', 'targetValueColumn', 'Select target…', sortMeasuresFirst(columns))}
          {pick('Target Date Column (optional)', 'targetDateColumn', 'None', sortDatesFirst(columns))}
          {pick('Perspective Column (opt)', 'targetPerspectiveColumn', "Default ('Performance')", columns)}
          {targets && choices.factDateColumn && (
            <p className="col-span-full text-muted text-sm">
              {choices.targetDateColumn
                ? 'Monthly targets show if the period starts on the 1st and every month has one. Beside daily facts, a running month counts by its days so far.'
                : 'Without dates, all targets of a key count together: choose the period that they are for.'}
            </p>
          )}
          <Checkbox
            className="col-span-full text-sm/5"
            checked={choices.driveFromTargets}
            onChange={(driveFromTargets) => change({ driveFromTargets })}
          >
            Drive from Targets table (show 0-activity targets too)
          </Checkbox>
        </div>
      </FormSection>
    </>
  )
}
