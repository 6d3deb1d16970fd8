/*
 * Draws the pickers for figures of one table compared between two periods: the table and its date
 * column, the window, the anchor and a card for each metric. The choices live with the parent, and
 * each edit sends up a complete new object. A new table, a new preset and the trend switch pass
 * through helpers that work out the next choices as a whole, while the other fields are simply
 * merged in. With trend rows on, every preset is disabled, and a line of text says which periods
 * are compared instead.
 */
import { AggregationPicker, ColumnPicker, TablePicker } from '@/frontend/insights/studio/scorecard/pickers'
import { Checkbox } from '@/frontend/ui/Checkbox'
import { ChoiceChips } from '@/frontend/ui/ChoiceChips'
import { Field } from '@/frontend/ui/Field'
import { SegmentedControl } from '@/frontend/ui/SegmentedControl'
import { sortDatesFirst, sortMeasuresFirst } from '@/shared/insights/scorecard/columnOrders'
import { findTable, type PopChoices } from './builderChoices'
import { FigureField, FormSection, MetricCards, POP_PRESETS, type TemplateFormProps } from './formParts'
import { changePopPeriod, findPopPeriod, guessNextPopRow, withPopTable } from './guessChoices'

/**
 * The values have to agree with those that builderChoices.ts accepts for anchorMode, or a stored
 * choice would fall back to the guess when the builder opens again. The const assertion keeps them
 * as literals, so the control reports one of the two and not just a string.
 */
const ANCHORS = [
  { value: 'latest_data', label: 'Latest Data' },
  { value: 'today', label: 'Today' },
] as const

export const PopForm = ({ tables, dialect, choices, onChange }: TemplateFormProps<PopChoices>) => {
  const { metrics } = choices
  // Undefined while no table is picked, or if the catalog no longer has it. The pickers below are
  // still drawn then, hence the optional access to its columns.
  const table = findTable(tables, choices.tableFullName)
  // For edits that leave the other members as they are, such as the date column or the anchor.
  // Whatever affects the period goes through changePopPeriod instead, which is given all choices
  // and the table. The metric rows are replaced as a whole list: adding one to a list of 2 sends
  // up a new array of 3.
  const change = (patch: Partial<PopChoices>) => onChange({ ...choices, ...patch })
  return (
    <>
      <FormSection title="1. Source Table & Comparison Window">
        <div className="grid grid-cols-2 gap-3">
          <Field label="Fact Table / View">
            <TablePicker
              tables={tables}
              value={choices.tableFullName}
              onChange={(picked) => onChange(withPopTable(choices, table, picked, dialect))}
            />
          </Field>
          <Field label="Date Column">
            <ColumnPicker
              showsType
              none="Select date column…"
              columns={sortDatesFirst(table?.columns)}
              value={choices.dateColumn}
              onChange={(dateColumn) => change({ dateColumn })}
            />
          </Field>
        </div>
        <Field label="Comparison Window">
          <ChoiceChips
            columns={3}
            options={POP_PRESETS.map((preset) => ({ ...preset, disabled: choices.includeTrendRows }))}
            value={choices.preset}
            onChange={(preset) => onChange(changePopPeriod(choices, { preset }, table))}
          />
        </Field>
        {choices.includeTrendRows && (
          <p className="text-muted text-sm">
            Shows the latest month, compared with the same days of the month before.
          </p>
        )}
        <div className="flex flex-wrap items-center justify-between gap-x-3 gap-y-1.5 text-sm/5">
          <Field inline label="Anchor:">
            <SegmentedControl
              size="small"
              options={ANCHORS}
              value={choices.anchorMode}
              onChange={(anchorMode) => change({ anchorMode })}
            />
          </Field>
          <Checkbox
            checked={choices.includeTrendRows}
            onChange={(includeTrendRows) => onChange(changePopPeriod(choices, { includeTrendRows }, table))}
          >
            Include Monthly Trend Rows (sparklines)
          </Checkbox>
        </div>
      </FormSection>
      <FormSection
        title={`2. Metrics to Include (${metrics.length})`}
        help="A target is for the whole period, also while it runs."
        onAddRow={() => change({ metrics: [...metrics, guessNextPopRow(choices, table)] })}
      >
        <MetricCards
          rows={metrics}
          onChange={(rows) => change({ metrics: rows })}
          sourceOf={() => ({ table, period: findPopPeriod(choices) })}
          namePlaceholder={(position) => `Metric ${position} Name`}
          removeLabel="Remove metric row"
        >
          {(_, bind) => (
            <div className="grid grid-cols-3 gap-2">
              <ColumnPicker
                label="Value Column"
                none="Value col…"
                columns={sortMeasuresFirst(table?.columns)}
                {...bind('valueColumn')}
              />
              <AggregationPicker label="Aggregation" {...bind('aggregation')} />
              <FigureField label="Target" placeholder="Target (opt)" {...bind('targetValueStr')} />
            </div>
          )}
        </MetricCards>
      </FormSection>
    </>
  )
}
