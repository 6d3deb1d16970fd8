/*
 * Draws a card for each metric of a statement that joins figures from several tables with UNION
 * ALL. In contrast to the period form, each row brings its own table, date column and period. The
 * rows are all that this template has to keep, so every edit sends up the complete list, and a new
 * row is guessed from the rows before it.
 */
import { AggregationPicker, ColumnPicker, TablePicker } from '@/frontend/insights/studio/scorecard/pickers'
import { Select } from '@/frontend/ui/overlay/Select'
import { sortDatesFirst, sortMeasuresFirst } from '@/shared/insights/scorecard/columnOrders'
import { COMPARISON_PRESETS, PERIOD_TEXTS } from '@/shared/insights/scorecard/scorecardPeriod'
import { findTable, type UnionChoices } from './builderChoices'
import { ALL_TIME, FigureField, FormSection, MetricCards, type TemplateFormProps } from './formParts'
import { guessNextUnionRow, guessUnionColumns } from './guessChoices'

/**
 * All time comes first, followed by the comparison presets in their shared order with their short
 * labels. builderChoices.ts accepts these same values for a stored periodPreset.
 */
const WINDOWS = [
  ALL_TIME,
  ...COMPARISON_PRESETS.map((value) => ({ value, label: PERIOD_TEXTS[value].short })),
]

/**
 * A row without a date column counts as all time, whatever its periodPreset says. With 'today' as
 * the anchor and no date, for instance, the source is still given 'all_time'. The preset itself
 * isn't cleared, so it applies again once a date column is picked.
 */
export const UnionForm = ({
  tables,
  dialect,
  choices: { metrics },
  onChange,
}: TemplateFormProps<UnionChoices>) => (
  <FormSection
    title={`Cross-Table Metric Blocks (${metrics.length})`}
    help={
      <>
        Combine measures from different tables into one portable{' '}
        <code className="whitespace-nowrap font-mono">UNION ALL</code> query. A target is for the whole
        period, also while it runs.
      </>
    }
    onAddRow={() => onChange({ metrics: [...metrics, guessNextUnionRow(metrics, tables, dialect)] })}
  >
    <MetricCards
      rows={metrics}
      onChange={(rows) => onChange({ metrics: rows })}
      sourceOf={({ tableFullName, dateColumn, periodPreset }) => ({
        table: findTable(tables, tableFullName),
        period: dateColumn ? periodPreset : 'all_time',
      })}
      namePlaceholder={() => 'Metric Name'}
      removeLabel="Remove union metric row"
    >
      {(row, bind, change) => {
        // Looked up for each row, as two cards may show different tables. Undefined until the
        // row's table is found in the catalog.
        const columns = findTable(tables, row.tableFullName)?.columns
        return (
          <>
            <div className="grid grid-cols-3 gap-2">
              <TablePicker
                label="Table"
                tables={tables}
                value={row.tableFullName}
                onChange={(table) => change(guessUnionColumns(table))}
              />
              <ColumnPicker
                label="Value Column"
                none="Column…"
                columns={sortMeasuresFirst(columns)}
                {...bind('valueColumn')}
              />
              <AggregationPicker label="Aggregation" {...bind('aggregation')} />
            </div>
            <div className="grid grid-cols-4 gap-2">
              <FigureField label="Target" {...bind('targetValueStr')} />
              <FigureField label="Prior" {...bind('priorValueStr')} />
              <ColumnPicker
                label="Date Column"
                none="Date (opt)"
                columns={sortDatesFirst(columns)}
                {...bind('dateColumn')}
              />
              <Select
                label="Period Window"
                options={WINDOWS}
                disabled={!row.dateColumn}
                {...bind('periodPreset')}
              />
            </div>
          </>
        )
      }}
    </MetricCards>
  </FormSection>
)
