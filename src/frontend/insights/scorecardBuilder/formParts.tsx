import { Plus, Trash2 } from 'lucide-react'
import type { ReactNode } from 'react'
import { Button } from '@/frontend/ui/Button'
import { IconButton } from '@/frontend/ui/IconButton'
import { NumberField } from '@/frontend/ui/NumberField'
import type { Option } from '@/frontend/ui/option'
import { TextField } from '@/frontend/ui/TextField'
import type { CatalogTable } from '@/shared/data/schemaCatalog'
import type { PopMetricRow } from '@/shared/insights/scorecard/scorecardBuilderState'
import type { ComparisonPreset } from '@/shared/insights/scorecard/scorecardPeriod'
import type { Tables } from './builderChoices'
import { changeRow } from './guessChoices'
import { parseOptionalNumber } from './previewSql'

export interface TemplateFormProps<Choices> {
  tables: Tables
  choices: Choices
  onChange: (choices: Choices) => void
}

export const POP_PRESETS: (Option<ComparisonPreset> & { shortLabel: string })[] = [
  { value: 'mtd', label: 'MTD vs Prior Month', shortLabel: 'MTD' },
  { value: 'qtd', label: 'QTD vs Prior Quarter', shortLabel: 'QTD' },
  { value: 'ytd', label: 'YTD vs Prior Year', shortLabel: 'YTD' },
  { value: 'rolling_30d', label: 'Rolling 30d vs Prior 30d', shortLabel: '30d' },
  { value: 'rolling_90d', label: 'Rolling 90d vs Prior 90d', shortLabel: '90d' },
  { value: 'yoy', label: 'Trailing 12m (YoY)', shortLabel: 'YoY' },
]

export const ALL_TIME = { value: 'all_time', label: 'All Time' } as const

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
  onChange: (rows: Row[]) => void
  tableOf: (row: Row) => CatalogTable | undefined
  namePlaceholder: (position: number) => string
  removeLabel: string
  /** The controls under a row's name. */
  children: (row: Row, change: (patch: Partial<Row>) => void) => ReactNode
}

/** The last row can't be removed. */
export const MetricCards = <Row extends PopMetricRow>({
  rows,
  onChange,
  tableOf,
  namePlaceholder,
  removeLabel,
  children,
}: MetricCardsProps<Row>) =>
  rows.map((row, index) => {
    const replace = (changed: Row) => onChange(rows.with(index, changed))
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
        {children(row, (patch) =>
          replace(
            changeRow(row, patch, [tableOf(row), tableOf({ ...row, ...patch })], rows.toSpliced(index, 1)),
          ),
        )}
      </fieldset>
    )
  })

interface FigureFieldProps {
  label: string
  placeholder?: string
  value: string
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
