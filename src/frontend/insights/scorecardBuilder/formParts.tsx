/*
 * Renders the pieces that the template forms share: a titled section, the cards for metric rows
 * and a field for optional numbers. None of them keeps state. Rows and values come in as props,
 * and an edit goes out through `onChange` as a new value, which the owner must pass back in to
 * make it visible. Edits to a row's figure go through `changeRow`, so that its aggregation and
 * proposed name can follow.
 */
import { Plus, Trash2 } from 'lucide-react'
import type { ReactNode } from 'react'
import { type Bind, bindTo } from '@/frontend/insights/bindTo'
import { Button } from '@/frontend/ui/Button'
import { IconButton } from '@/frontend/ui/IconButton'
import { NumberField } from '@/frontend/ui/NumberField'
import type { Option } from '@/frontend/ui/option'
import { TextField } from '@/frontend/ui/TextField'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import type { PopMetricRow } from '@/shared/insights/scorecard/scorecardBuilderState'
import {
  COMPARISON_PRESETS,
  type ComparisonPreset,
  PERIOD_TEXTS,
} from '@/shared/insights/scorecard/scorecardPeriod'
import type { Tables } from './builderChoices'
import { changeRow, type RowSource } from './guessChoices'
import { parseOptionalNumber } from './previewSql'

export interface TemplateFormProps<Choices> {
  tables: Tables
  /** Of the connection: it reads the proposed dates. */
  dialect: SqlDialect
  choices: Choices
  /**
   * Takes the complete choices, not a patch.
   */
  onChange: (choices: Choices) => void
}

export const POP_PRESETS: Option<ComparisonPreset>[] = COMPARISON_PRESETS.map((value) => ({
  value,
  label: PERIOD_TEXTS[value].comparison,
}))

export const ALL_TIME = { value: 'all_time', label: PERIOD_TEXTS.all_time.label } as const

interface FormSectionProps {
  title: string
  help?: ReactNode
  onAddRow?: () => void
  children: ReactNode
}

export const FormSection = ({ title, help, onAddRow, children }: FormSectionProps) => (
  <section aria-label={title} className="flex flex-col gap-3">
    <header className="flex items-center gap-3">
      <div className="min-w-0 flex-1">
        <h3 className="font-semibold text-strong">{title}</h3>
        {help && <p className="text-muted text-sm">{help}</p>}
      </div>
      {onAddRow && (
        <Button variant="soft" size="small" icon={Plus} onClick={onAddRow}>
          Add Metric Row
        </Button>
      )}
    </header>
    {children}
  </section>
)

interface MetricCardsProps<Row> {
  rows: Row[]
  /**
   * Takes the whole list with the edit in it; the array in `rows` is never changed in place.
   */
  onChange: (rows: Row[]) => void
  /**
   * Must work from the row alone, since it is also asked about an edited copy that isn't in `rows`
   * yet.
   */
  sourceOf: (row: Row) => RowSource
  /**
   * Positions count from 1.
   */
  namePlaceholder: (position: number) => string
  removeLabel: string
  /** The controls under a row's name. */
  children: (row: Row, bind: Bind<Row>, change: (patch: Partial<Row>) => void) => ReactNode
}

/** The last row can't be removed. */
export const MetricCards = <Row extends PopMetricRow>({
  rows,
  onChange,
  sourceOf,
  namePlaceholder,
  removeLabel,
  children,
}: MetricCardsProps<Row>) =>
  rows.map((row, index) => {
    // Used directly for the name and the perspective. A typed name must not pass through
    // `changeRow`, which would replace it while the old one still looks proposed.
    const replace = (changed: Row) => onChange(rows.with(index, changed))
    // The source is read before and after the patch because the patch itself may pick another
    // table or period. The old one tells whether the name was proposed, the new one names the row.
    // The row is taken out of the others, or its own name would count as taken.
    const change = (patch: Partial<Row>) =>
      replace(
        changeRow(row, patch, [sourceOf(row), sourceOf({ ...row, ...patch })], rows.toSpliced(index, 1)),
      )
    return (
      <fieldset
        key={row.id}
        aria-label={`Metric ${index + 1}`}
        className="flex min-w-0 flex-col gap-2 rounded-xl border border-line bg-subtle p-2.5"
      >
        <div className="flex gap-2">
          <TextField
            aria-label="Metric Name"
            placeholder={namePlaceholder(index + 1)}
            value={row.metricName}
            onChange={(metricName) => replace({ ...row, metricName })}
            className="flex-1 font-medium"
          />
          <TextField
            aria-label="Perspective"
            placeholder="Perspective"
            value={row.perspective}
            onChange={(perspective) => replace({ ...row, perspective })}
            className="w-32"
          />
          {rows.length > 1 && (
            <IconButton
              icon={Trash2}
              label={removeLabel}
              onClick={() => onChange(rows.toSpliced(index, 1))}
            />
          )}
        </div>
        {children(row, bindTo(row, change), change)}
      </fieldset>
    )
  })

interface FigureFieldProps {
  label: string
  placeholder?: string
  value: string
  /**
   * Receives an empty string when the number is cleared. A stored "1,200" is shown as 1200, and
   * text that isn't a number shows as an empty field.
   */
  onChange: (text: string) => void
}

/** A number that the choices keep as text. */
export const FigureField = ({ label, placeholder = label, value, onChange }: FigureFieldProps) => (
  <NumberField
    optional
    aria-label={label}
    placeholder={placeholder}
    value={parseOptionalNumber(value) ?? null}
    onChange={(number) => onChange(String(number ?? ''))}
    className="min-w-0"
  />
)
