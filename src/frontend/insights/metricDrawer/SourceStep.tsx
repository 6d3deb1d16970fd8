/*
 * Renders the first step of the metric form: the name, where the actual value comes from, and an
 * optional sparkline. The chosen source kind selects one panel, and the panels for datasets,
 * tables and queries write to separate members of the form, so trying another kind does not
 * overwrite what was entered for the first. Choosing a column, table or query also fills in
 * related settings with guesses, which the user can then change. All edits go through the editor's
 * change function; nothing is stored here.
 */
import { Bookmark, FileSpreadsheet, Layers, Table2 } from 'lucide-react'
import type { Ref } from 'react'
import { type Bind, bindTo } from '@/frontend/insights/bindTo'
import { AggregationPicker, ColumnPicker, TablePicker } from '@/frontend/insights/studio/scorecard/pickers'
import { Checkbox } from '@/frontend/ui/Checkbox'
import { ChoiceChips } from '@/frontend/ui/ChoiceChips'
import { Field } from '@/frontend/ui/Field'
import type { Option } from '@/frontend/ui/option'
import { Select } from '@/frontend/ui/overlay/Select'
import { TextField } from '@/frontend/ui/TextField'
import { countOf } from '@/shared/counts'
import type { DateBucket } from '@/shared/insights/dateBucket'
import { sortDatesFirst, sortMeasuresFirst } from '@/shared/insights/scorecard/columnOrders'
import { guessAggregation } from '@/shared/insights/scorecard/guessFigures'
import { CellField, CellValue, SheetPicker, SuggestedCells, WorksheetPicker } from './cellPicker'
import { type EditorProps, Fold, ItemPicker, Note, Panel, PERIOD_PRESETS, Step } from './formParts'
import {
  type ColumnChoice,
  findSelectedTable,
  guessQueryColumns,
  guessTableColumns,
  listSourceColumns,
} from './metricForm'
import type { MetricEditor } from './useMetricEditor'

/**
 * The ref comes from the drawer, which focuses the name field when saving fails and the name is
 * blank.
 */
export const SourceStep = ({ editor, nameRef }: EditorProps & { nameRef: Ref<HTMLInputElement> }) => {
  const { form, context, bind } = editor
  // The panels are defined at module level and merely looked up here, so a panel keeps its
  // identity between renders and its inputs keep their focus while the user types.
  const SourcePanel = {
    primary_dataset: PrimaryPanel,
    table: TablePanel,
    saved_query: SavedQueryPanel,
    worksheet_cell: CellPanel,
  }[form.sourceKind]
  return (
    <Step number={1} title="Data Source & Measure">
      <Field label="Metric Name">
        <TextField
          data-autofocus
          ref={nameRef}
          placeholder="e.g. Total Revenue, Order Defect Rate, Line Utilization"
          {...bind('name')}
        />
      </Field>
      <Field label="Data Source">
        <ChoiceChips
          columns={2}
          options={[
            {
              value: 'primary_dataset',
              label: 'Primary Dataset',
              icon: Layers,
              disabled: context.fields.length === 0,
            },
            { value: 'table', label: 'Table / View', icon: Table2, disabled: context.tables.length === 0 },
            { value: 'saved_query', label: 'Saved Query', icon: Bookmark },
            { value: 'worksheet_cell', label: 'Worksheet Cell', icon: FileSpreadsheet },
          ]}
          {...bind('sourceKind')}
        />
      </Field>
      <Panel>
        {SourcePanel && <SourcePanel editor={editor} />}
        <StoredFilters editor={editor} />
      </Panel>
      <TrendFold editor={editor} />
    </Step>
  )
}

/** Binds controls to the members of one kind of source. */
const bindColumn = ({ form, change }: MetricEditor, source: 'primary' | 'table' | 'query') =>
  bindTo<ColumnChoice>(form[source], (patch) => change({ [source]: { ...form[source], ...patch } }))

/**
 * 'all_time' stands in front of the shared presets as the choice without a time limit. The const
 * assertion keeps its literal type, which a plain object literal would widen to string.
 */
const WINDOWS = [{ value: 'all_time', label: 'All Time' } as const, ...PERIOD_PRESETS]

interface PeriodFieldsProps {
  bind: Bind<ColumnChoice>
  columns: readonly { name: string }[]
}

/**
 * Shared by the panels for the primary dataset, tables and views. A period can't be applied
 * without a date column, so the window stays disabled until one is chosen.
 */
const PeriodFields = ({ bind, columns }: PeriodFieldsProps) => (
  <>
    <Field label="Date Column (optional)">
      <ColumnPicker none="None" columns={columns} {...bind('dateField')} />
    </Field>
    <Field label="Period Window">
      <Select options={WINDOWS} disabled={!bind('dateField').value} {...bind('preset')} />
    </Field>
  </>
)

const PrimaryPanel = ({ editor }: EditorProps) => {
  const { fields } = editor.context
  const bind = bindColumn(editor, 'primary')
  // Without a date field in the dataset, the period controls are left out altogether.
  const dates = fields.filter(({ kind }) => kind === 'date')
  // Returns a list of one group or none, so that spreading it adds no empty heading. With a
  // measure Revenue, a date OrderDate and a dimension Region, 'Measures' holds Revenue and 'Other
  // Fields' holds OrderDate and Region.
  const group = (label: string, areMeasures: boolean) => {
    const members = fields.filter(({ kind }) => (kind === 'measure') === areMeasures)
    const options = members.map(({ name }) => ({ value: name, label: name }))
    return options.length > 0 ? [{ label, options }] : []
  }
  return (
    <>
      <Field label="Value Column">
        <Select
          options={[
            { value: '', label: 'Select column…' },
            ...group('Measures', true),
            ...group('Other Fields', false),
          ]}
          placeholder={editor.form.primary.valueField}
          value={editor.form.primary.valueField}
          onChange={(valueField) => {
            // A new column replaces the aggregation too, because the old one may not suit it. The
            // field's own meaning.adds decides; SUM is the fallback when it has none or when
            // 'Select column…' is picked. Both go into one patch, so the form never holds the new
            // column with the old aggregation.
            const aggregation = fields.find(({ name }) => name === valueField)?.meaning.adds ?? 'SUM'
            editor.change({ primary: { ...editor.form.primary, valueField, aggregation } })
          }}
        />
      </Field>
      <Field label="Aggregation">
        <AggregationPicker {...bind('aggregation')} />
      </Field>
      {dates.length > 0 && <PeriodFields bind={bind} columns={dates} />}
    </>
  )
}

/**
 * The two pickers differ in reach. Another table brings new column guesses, since the old names
 * may not exist in it. Another measure column replaces just the column and its aggregation, and
 * the date column and period stay.
 */
const TablePanel = ({ editor }: EditorProps) => {
  const { form, context, change } = editor
  const bind = bindColumn(editor, 'table')
  // Undefined as long as the form's table is not found in the context; the sorting and guessing
  // helpers below receive it like that.
  const columns = findSelectedTable(form, context)?.columns
  return (
    <>
      <Field label="Table or View" className="col-span-full">
        <TablePicker
          showsKind
          tables={context.tables}
          value={form.table.fullName}
          onChange={(table) => change({ table: { ...form.table, ...guessTableColumns(table) } })}
        />
      </Field>
      <Field label="Measure Column">
        <ColumnPicker
          showsType
          none="Select column…"
          columns={sortMeasuresFirst(columns)}
          value={form.table.valueField}
          onChange={(valueField) =>
            change({
              table: { ...form.table, valueField, aggregation: guessAggregation(columns, valueField) },
            })
          }
        />
      </Field>
      <Field label="Aggregation">
        <AggregationPicker {...bind('aggregation')} />
      </Field>
      <PeriodFields bind={bind} columns={sortDatesFirst(columns)} />
    </>
  )
}

const SavedQueryPanel = ({ editor }: EditorProps) => {
  const { form, context, change } = editor
  const { savedQueries } = context
  if (savedQueries.length === 0)
    return (
      <Note>
        No Saved Queries on this connection yet. Save a query from the SQL Editor or use the Scorecard SQL
        Query Builder first.
      </Note>
    )

  const bind = bindColumn(editor, 'query')
  // The chips and the text field are bound to the same member, so clicking a chip fills in the
  // field. The name can also be typed, which matters when no columns are known and the chips are
  // left out.
  const hints = listSourceColumns(form, context).map((name) => ({ value: name, label: name }))
  const choose = (savedQueryId: string) => {
    const query = savedQueries.find(({ id }) => id === savedQueryId)
    // The order of the spreads matters: guesses replace the previous query's columns, and the
    // chosen id comes last so that nothing overrides it. Picking the empty entry finds no query,
    // and the guess is then made from undefined.
    change({ query: { ...form.query, ...guessQueryColumns(query), savedQueryId } })
  }
  return (
    <>
      <Field label="Saved Query" className="col-span-full">
        <ItemPicker
          none="Select saved query…"
          items={savedQueries}
          value={form.query.savedQueryId}
          onChange={choose}
        />
      </Field>
      <Field label="Measure Column Name">
        <TextField placeholder="e.g. ActualValue, TotalRevenue" {...bind('valueField')} />
      </Field>
      <Field label="Aggregation">
        <AggregationPicker {...bind('aggregation')} />
      </Field>
      {hints.length > 0 && (
        <div className="col-span-full">
          <ChoiceChips code aria-label="Columns of the query" options={hints} {...bind('valueField')} />
        </div>
      )}
    </>
  )
}

const CellPanel = ({ editor }: EditorProps) => {
  const { worksheets, workbooks } = editor.context
  if (worksheets.length === 0)
    return (
      <Note>
        No Formula Worksheets found for this connection yet. Create a Worksheet to bind live formula cells
        (e.g. <code className="font-mono">Summary!B14</code>).
      </Note>
    )

  // One set of props for all the controls below, so that they read and write the same cell of the
  // form.
  const cell = { editor, cell: 'actualCell' } as const
  // A worksheet's sheets are known once its workbook is in the map; until then the empty choice
  // says that they are loading.
  const isLoaded = workbooks.has(editor.form.actualCell.worksheetId)
  return (
    <>
      <Field label="Formula Worksheet">
        <WorksheetPicker {...cell} />
      </Field>
      <Field label="Sheet">
        <SheetPicker {...cell} none={isLoaded ? 'Active Sheet (default)' : 'Loading sheets…'} />
      </Field>
      <Field label="Cell Reference (A1 notation)">
        <CellField {...cell} placeholder="e.g. B14 or Summary!$E$12" />
      </Field>
      <CellValue {...cell} prefix="Value: " />
      <SuggestedCells {...cell} caption="Populated numeric & formula cells:" />
    </>
  )
}

/** Row filters have no control here, but the figure depends on them. */
const StoredFilters = ({ editor: { metric } }: EditorProps) => {
  // Read from the stored metric, not from the form, so the note stays while another source is
  // being tried out.
  const source = metric?.actualSource
  // Falls back to an empty list for a new metric, for a worksheet cell and for a source without
  // filters.
  const filters = (source?.kind !== 'worksheet_cell' && source?.filters) || []
  if (filters.length === 0) return null
  // The count covers filters, the names are distinct: two filters on Region and one on Year give a
  // count of 3 and 'Region, Year'.
  const columns = [...new Set(filters.map(({ column }) => column))].join(', ')
  return (
    <Note>
      The saved source has {countOf(filters.length, 'row filter')} ({columns}). Another source starts without.
    </Note>
  )
}

const GRANULARITIES: Option<DateBucket>[] = [
  { value: 'day', label: 'Daily' },
  { value: 'week', label: 'Weekly' },
  { value: 'month', label: 'Monthly' },
  { value: 'quarter', label: 'Quarterly' },
]

/**
 * A worksheet cell has no rows to draw a trend from, so the fold is hidden for it. The trend
 * settings in the form are not changed by that and show again with another source.
 */
const TrendFold = ({ editor: { metric, form, bind, change } }: EditorProps) => {
  const { trendEnabled, trendDateField, trendGranularity } = form
  // The summary for a closed fold without a usable date trend. With the trend enabled on OrderDate
  // by month it reads 'OrderDate · month' instead; enabled but without a column, it still falls
  // back to this text.
  const withoutDates = metric?.trendBinding?.kind === 'period_columns' ? 'from period columns' : 'optional'
  return (
    <Fold
      title="Sparkline Trend"
      summary={trendEnabled && trendDateField ? `${trendDateField} · ${trendGranularity}` : withoutDates}
      startsOpen={trendEnabled}
      hidden={form.sourceKind === 'worksheet_cell'}
    >
      <Checkbox checked={trendEnabled} onChange={(isEnabled) => change({ trendEnabled: isEnabled })}>
        Generate inline sparkline from date column
      </Checkbox>
      {trendEnabled && (
        <div className="grid grid-cols-2 gap-2">
          <TextField
            aria-label="Trend date column"
            placeholder="Date column name"
            {...bind('trendDateField')}
          />
          <Select
            label="Trend granularity"
            options={GRANULARITIES}
            placeholder={trendGranularity}
            {...bind('trendGranularity')}
          />
        </div>
      )}
    </Fold>
  )
}
