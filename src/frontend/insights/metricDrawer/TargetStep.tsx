/*
 * Renders the second step of the metric form: the goal's direction, the target, the prior period,
 * the number format and the thresholds. The controls hold no state of their own here; they read
 * from `editor.form` and write back through `bind` or `change`, so a choice in one control decides
 * which others appear at the next render. `targetKind` and `priorKind` pick the fields inside the
 * two panels, and `polarity` adds the band fields to the target panel. What is entered stays plain
 * form data until buildMetric.ts turns it into bindings, and most checks on it are made there.
 */
import { ArrowDown, ArrowLeftRight, ArrowUp } from 'lucide-react'
import { AggregationPicker } from '@/frontend/insights/studio/scorecard/pickers'
import { Checkbox } from '@/frontend/ui/Checkbox'
import { ChoiceChips } from '@/frontend/ui/ChoiceChips'
import { Field } from '@/frontend/ui/Field'
import { NumberField } from '@/frontend/ui/NumberField'
import type { Option } from '@/frontend/ui/option'
import { Select } from '@/frontend/ui/overlay/Select'
import { SegmentedControl } from '@/frontend/ui/SegmentedControl'
import { TextField } from '@/frontend/ui/TextField'
import {
  CellField,
  CellValue,
  ReferenceField,
  SheetPicker,
  SuggestedCells,
  WorksheetPicker,
} from './cellPicker'
import { ColumnNameField, type EditorProps, Fold, Note, Panel, PERIOD_PRESETS, Step } from './formParts'
import { getColumn, inheritedThresholds, type MetricForm } from './metricForm'

/**
 * Besides the direction, `target_band` changes the shape of the target: `TargetFields` then asks
 * for a lower and an upper limit or a tolerance, and `writeTarget` stores them. Under the other
 * two polarities the band values are not written.
 */
const POLARITIES: Option<MetricForm['polarity']>[] = [
  { value: 'higher_better', label: 'Higher is Better', icon: ArrowUp },
  { value: 'lower_better', label: 'Lower is Better', icon: ArrowDown },
  { value: 'target_band', label: 'Target Band', icon: ArrowLeftRight },
]

/**
 * The values are the cases of both `TargetFields` and `writeTarget`. A new kind needs a case in
 * each, or its panel stays empty and nothing is written for it.
 */
const TARGET_KINDS: Option<MetricForm['targetKind']>[] = [
  { value: 'static', label: 'Fixed Number' },
  { value: 'prior_percent', label: '% vs Prior Period' },
  { value: 'query_field', label: 'Query / Table Column' },
  { value: 'worksheet_cell', label: 'Worksheet Cell' },
  { value: 'none', label: 'No Target' },
]

/**
 * `none` is a valid choice unless the target is `prior_percent`: `buildMetric` refuses that target
 * when no prior binding can be written.
 */
const PRIOR_KINDS: Option<MetricForm['priorKind']>[] = [
  { value: 'none', label: 'None' },
  { value: 'previous_period', label: 'Previous Period (Auto)' },
  { value: 'static', label: 'Fixed Prior Number' },
  { value: 'query_field', label: 'Query / Table Column' },
  { value: 'worksheet_cell', label: 'Worksheet Cell' },
]

const FORMAT_STYLES: Option<MetricForm['formatStyle']>[] = [
  { value: 'auto', label: 'Auto' },
  { value: 'currency', label: 'Currency ($)' },
  { value: 'percent', label: 'Percent (%)' },
  { value: 'compact', label: 'Compact (1.2M)' },
  { value: 'number', label: 'Number (1,234)' },
]

/**
 * A select works with strings, while the form holds a number or null. The empty string stands for
 * null, so `onChange` must test for it before converting: `Number('')` is 0 and would turn "Auto"
 * into "0 decimals". A stored count outside this list, such as 3, has no option here, and the
 * placeholder spells it out as "3 decimals".
 */
const DECIMALS = [
  { value: '', label: 'Auto' },
  { value: '0', label: '0 decimals' },
  { value: '1', label: '1 decimal' },
  { value: '2', label: '2 decimals' },
]

/**
 * Shared by the small number inputs that sit side by side in a grid. `min-w-0` lets them shrink
 * below their natural width instead of pushing the columns apart.
 */
const figure = { optional: true, className: 'min-w-0' } as const

/**
 * `bind(key)` supplies the value and the change handler for one form member, so a control needs no
 * more wiring than its key. The decimals select is wired by hand because its string has to be
 * converted in both directions. The panels are left out entirely for the kind `none`, which is why
 * neither `TargetFields` nor `PriorFields` has a case for it.
 */
export const TargetStep = ({ editor }: EditorProps) => {
  const { form, bind, change } = editor
  return (
    <Step number={2} title="Polarity & Target Binding">
      <Field label="Goal Direction (Polarity)">
        <SegmentedControl fills options={POLARITIES} {...bind('polarity')} />
      </Field>
      <Field label="Target Source">
        <ChoiceChips columns={3} options={TARGET_KINDS} {...bind('targetKind')} />
      </Field>
      {form.targetKind !== 'none' && (
        <Panel>
          <TargetFields editor={editor} />
          {form.targetKind === 'static' && getColumn(form).preset !== 'all_time' && (
            <Note>For the whole period, also while it runs. “% vs Prior Period” compares the same days.</Note>
          )}
        </Panel>
      )}
      <div className="grid grid-cols-2 gap-2">
        <Field label="Prior Period (Optional)">
          <Select options={PRIOR_KINDS} {...bind('priorKind')} />
        </Field>
        <Field label="Number Format">
          <Select options={FORMAT_STYLES} {...bind('formatStyle')} />
        </Field>
      </div>
      {form.priorKind !== 'none' && (
        <Panel>
          <PriorFields editor={editor} />
        </Panel>
      )}
      <div className="grid grid-cols-2 gap-2">
        <Field label="Decimals (optional)">
          <Select
            options={DECIMALS}
            placeholder={`${form.formatDecimals} decimals`}
            value={String(form.formatDecimals ?? '')}
            onChange={(decimals) => change({ formatDecimals: decimals === '' ? null : Number(decimals) })}
          />
        </Field>
        <Field label="Unit Suffix (optional)">
          <TextField placeholder="e.g. %, days, ms, pts" {...bind('unitSuffix')} />
        </Field>
      </div>
      <ThresholdsFold editor={editor} />
    </Step>
  )
}

/**
 * Returns fragments rather than a wrapper, so that the fields become direct children of the panel
 * and `col-span-full` can act on its grid.
 */
const TargetFields = ({ editor }: EditorProps) => {
  const { form, bind } = editor
  // `writeTarget` makes the same test. The two must agree, or the user would be asked for band
  // values that are not saved, or refused for lacking some that were not asked for.
  const isBand = form.polarity === 'target_band'
  // `as const` keeps `'targetCell'` a literal type. As a plain string it would not fit the `cell`
  // prop of the pickers that these props are spread into.
  const cell = { editor, cell: 'targetCell' } as const
  switch (form.targetKind) {
    // A band needs both limits before the metric can be saved, but their order doesn't matter:
    // `writeTarget` sorts them and derives the target value from their middle.
    case 'static':
      return isBand ? (
        <>
          <Field label="Band Min (Healthy Floor)">
            <NumberField {...figure} {...bind('bandMin')} />
          </Field>
          <Field label="Band Max (Healthy Ceiling)">
            <NumberField {...figure} {...bind('bandMax')} />
          </Field>
        </>
      ) : (
        <Field
          inline
          className="col-span-full"
          label={form.polarity === 'lower_better' ? 'Target Ceiling (≤)' : 'Target Value'}
        >
          <NumberField optional className="w-48" placeholder="e.g. 1200000" {...bind('staticTarget')} />
        </Field>
      )
    // With a prior of 200 and a change of +10 the target is 200 × 1.10 = 220; with -5 it is 190.
    // An empty change is shown as 0% in the note, yet `writeTarget` refuses to save it, so 0 has
    // to be typed to mean "same as before".
    case 'prior_percent':
      return (
        <>
          <Field label="Change vs Prior (%)">
            <NumberField {...figure} placeholder="+10 or -5" {...bind('priorDeltaPct')} />
          </Field>
          {isBand && (
            <Field label="Band Tolerance (±%)">
              <NumberField {...figure} {...bind('bandTolerancePct')} />
            </Field>
          )}
          <Note>
            Computes Target = Prior × (1 + {form.priorDeltaPct ?? 0}%). Configure a Prior Period source below
            so this evaluates automatically.
            {form.priorKind === 'previous_period' && ' The actual is taken over the same period.'}
          </Note>
        </>
      )
    // The target column is required, while the two band columns may stay empty and are then left
    // out of the binding.
    case 'query_field':
      return (
        <>
          <Field label="Target Column">
            <ColumnNameField
              editor={editor}
              placeholder="e.g. TargetValue, Budget"
              {...bind('targetFieldName')}
            />
          </Field>
          <Field label="Agg">
            <AggregationPicker {...bind('targetFieldAgg')} />
          </Field>
          {isBand && (
            <>
              <TextField
                aria-label="Band Min column"
                placeholder="Band Min column (optional)"
                {...bind('bandMinField')}
              />
              <TextField
                aria-label="Band Max column"
                placeholder="Band Max column (optional)"
                {...bind('bandMaxField')}
              />
            </>
          )}
        </>
      )
    // The pickers all edit the one `form.targetCell`, and choosing another worksheet also clears
    // its sheet. The band cells are bare references kept in separate form members: they carry no
    // worksheet of their own and are stored beside the target cell's.
    case 'worksheet_cell':
      return (
        <>
          <WorksheetPicker {...cell} label="Target worksheet" />
          <SheetPicker {...cell} label="Target sheet" none="Active Sheet" />
          <CellField {...cell} label="Target cell" placeholder="Target Cell (e.g. C14)" />
          <CellValue {...cell} />
          {isBand && (
            <div className="col-span-full grid grid-cols-subgrid">
              <ReferenceField
                label="Band Min Cell"
                placeholder="Band Min Cell (optional)"
                {...bind('bandMinCellA1')}
              />
              <ReferenceField
                label="Band Max Cell"
                placeholder="Band Max Cell (optional)"
                {...bind('bandMaxCellA1')}
              />
            </div>
          )}
          <SuggestedCells {...cell} />
        </>
      )
  }
}

/**
 * An incomplete choice here doesn't block saving by itself. `writePrior` then writes no binding,
 * and `buildMetric` objects only if the target is a percentage of the prior.
 */
const PriorFields = ({ editor }: EditorProps) => {
  const { form, bind } = editor
  switch (form.priorKind) {
    case 'previous_period':
      return (
        <>
          <TextField
            aria-label="Prior date column"
            placeholder="Date column (e.g. OrderDate)"
            {...bind('priorDateField')}
          />
          <Select label="Prior period" options={PERIOD_PRESETS} {...bind('priorPreset')} />
          {!form.priorDateField && <Note>Without a date column, nothing is compared.</Note>}
        </>
      )
    case 'static':
      return (
        <NumberField
          optional
          aria-label="Prior value"
          className="col-span-full"
          placeholder="Enter prior period baseline value"
          {...bind('staticPrior')}
        />
      )
    case 'query_field':
      return (
        <>
          <ColumnNameField
            editor={editor}
            label="Prior column"
            placeholder="Prior column name"
            {...bind('priorFieldName')}
          />
          <AggregationPicker label="Prior aggregation" {...bind('priorFieldAgg')} />
        </>
      )
    // No sheet is offered for the prior. Picking a worksheet resets `sheetId` to the empty string,
    // which `writeCell` stores as an absent sheet.
    case 'worksheet_cell':
      return (
        <>
          <WorksheetPicker editor={editor} cell="priorCell" label="Prior worksheet" />
          <CellField editor={editor} cell="priorCell" label="Prior cell" placeholder="D2" />
        </>
      )
  }
}

/**
 * Ties each form member, a percentage such as 95, to its counterpart in the scorecard's
 * thresholds, a ratio such as 0.95. The order is also that of the summary, from best to worst.
 */
const THRESHOLDS = [
  { key: 'threshExceededPct', ratio: 'exceededRatio', label: '★ Exceeded ≥%', ink: 'text-mint-fg' },
  { key: 'threshOnTrackPct', ratio: 'onTrackRatio', label: '● On Track ≥%', ink: 'text-mint-fg' },
  { key: 'threshAtRiskPct', ratio: 'atRiskRatio', label: '◆ At Risk ≥%', ink: 'text-amber-fg' },
] as const

const ThresholdsFold = ({ editor: { form, context, bind, change } }: EditorProps) => {
  const inherited = inheritedThresholds(context.config)
  // Rounding hides floating-point residue: 1.1 * 100 gives 110.00000000000001, which would
  // otherwise show in the summary. Custom values are already percentages and appear as typed. An
  // empty one leaves a bare "%", and on saving `writeThresholds` fills in 105, 95 or 80 for it.
  const percentages = THRESHOLDS.map(
    ({ key, ratio }) =>
      `${form.useCustomThresholds ? (form[key] ?? '') : Math.round(inherited[ratio] * 100)}%`,
  )
  const origin = form.useCustomThresholds ? 'Custom' : `inheriting ${context.config.thresholdPreset}`
  return (
    <Fold
      title="Custom Thresholds"
      summary={`${origin}: ${percentages.join(' / ')}`}
      startsOpen={form.useCustomThresholds}
    >
      <Checkbox
        checked={form.useCustomThresholds}
        onChange={(useCustomThresholds) => change({ useCustomThresholds })}
      >
        Override Scorecard thresholds for this metric
      </Checkbox>
      {form.useCustomThresholds && (
        <div className="grid grid-cols-3 gap-2">
          {THRESHOLDS.map(({ key, label, ink }) => (
            <Field key={key} label={<span className={ink}>{label}</span>}>
              <NumberField {...figure} {...bind(key)} />
            </Field>
          ))}
        </div>
      )}
    </Fold>
  )
}
