import { X } from 'lucide-react'
import { useMemo, useState } from 'react'
import { hasParseableDates, nameWithBucket } from '@/frontend/insights/studio/fields/dateParts'
import { Button } from '@/frontend/ui/Button'
import { Checkbox } from '@/frontend/ui/Checkbox'
import { Field } from '@/frontend/ui/Field'
import { IconButton } from '@/frontend/ui/IconButton'
import { NumberField } from '@/frontend/ui/NumberField'
import { roving } from '@/frontend/ui/roving'
import { SearchField } from '@/frontend/ui/SearchField'
import { TextField } from '@/frontend/ui/TextField'
import { Truncate } from '@/frontend/ui/Truncate'
import { TruncateMiddle } from '@/frontend/ui/TruncateMiddle'
import type { RowValues } from '@/shared/data/cellValue'
import { cellReader } from '@/shared/grid/rows/cellText'
import { readFigure, toFiniteNumber } from '@/shared/insights/engine/values/toFiniteNumber'
import type { InsightFilter } from '@/shared/insights/insightFilter'
import type { ClassifiedField } from '@/shared/insights/recognition/classifiedField'
import { writeDay, writeNumber } from '@/shared/typedValues'
import { listDistinctValues } from './distinctValues'

interface EditorProps {
  filter: InsightFilter
  /** Undefined when the rows no longer have it. */
  field: ClassifiedField | undefined
  rows: RowValues[]
  onChange: (patch: Partial<InsightFilter>) => void
}

const RangeHint = ({ ends: [from, to] }: { ends: (string | undefined)[] }) =>
  from && (
    <p className="col-span-2 text-muted text-xs">
      Range in sample: {from} to {to}
    </p>
  )

const NumberRange = ({ filter, rows, onChange }: EditorProps) => {
  // Of all rows: a field's own statistics cover only the first ones.
  const ends = useMemo(() => {
    const read = cellReader(filter.field)
    const numbers = rows.flatMap((row) => readFigure(read(row)) ?? []).sort((a, b) => a - b)
    return [...numbers.slice(0, 1), ...numbers.slice(-1)].map((end) => writeNumber(end))
  }, [rows, filter.field])
  const drawBound = (bound: 'min' | 'max', label: string) => (
    <Field label={label}>
      <NumberField
        optional
        data-autofocus={bound === 'min' || undefined}
        className="w-full"
        value={toFiniteNumber(filter[bound])}
        onChange={(value) => onChange({ operator: 'between', [bound]: value ?? undefined })}
      />
    </Field>
  )
  return (
    <div className="grid grid-cols-2 gap-2">
      {drawBound('min', 'Min')}
      {drawBound('max', 'Max')}
      <RangeHint ends={ends} />
    </div>
  )
}

const DateRange = ({ filter, field, onChange }: EditorProps) => {
  const drawBound = (bound: 'min' | 'max', label: string) => (
    <Field label={label}>
      <TextField
        type="date"
        data-autofocus={bound === 'min' || undefined}
        value={String(filter[bound] ?? '')}
        onChange={(day) => onChange({ operator: 'between', [bound]: day || undefined })}
      />
    </Field>
  )
  return (
    <div className="grid grid-cols-2 gap-2">
      {drawBound('min', 'From')}
      {drawBound('max', 'To')}
      <RangeHint ends={[field?.stats.minDate, field?.stats.maxDate].map((day) => day && writeDay(day))} />
      <Button
        variant="soft"
        size="small"
        className="justify-self-start"
        onClick={() => onChange({ operator: 'between', min: undefined, max: undefined })}
      >
        Full Range
      </Button>
    </div>
  )
}

const MAX_LISTED_VALUES = 100

const ValueList = ({ filter: { field, dateBucket, operator, values = [] }, rows, onChange }: EditorProps) => {
  const [search, setSearch] = useState('')
  const all = useMemo(() => listDistinctValues(rows, field, dateBucket), [rows, field, dateBucket])
  const matches = useMemo(() => {
    const wanted = search.trim().toLowerCase()
    return wanted ? all.filter(({ key }) => key.toLowerCase().includes(wanted)) : all
  }, [all, search])
  const shown = matches.slice(0, MAX_LISTED_VALUES)
  const named = values.map(String)
  // The filter of a metric may name the values that it leaves out.
  const excludes = operator === 'neq' || operator === 'not_in'
  const ticked = excludes ? all.map(({ key }) => key).filter((key) => !named.includes(key)) : named
  const select = (keys: string[]) => onChange({ operator: 'in', values: keys })
  return (
    <>
      <SearchField
        data-autofocus
        label="Search values"
        placeholder="Search values…"
        value={search}
        onChange={setSearch}
      />
      <div className="-mx-1 -my-1 flex justify-between">
        <Button variant="muted" size="small" onClick={() => select(shown.map(({ key }) => key))}>
          Select shown
        </Button>
        <Button variant="muted" size="small" onClick={() => select([])}>
          Clear (All)
        </Button>
      </div>
      <div className="-mx-1.5 -mb-1.5 max-h-64 overflow-y-auto" {...roving('vertical')}>
        {shown.map(({ key, count }) => (
          <Checkbox
            key={key}
            row
            data-roving={0}
            checked={ticked.includes(key)}
            onChange={(isOn) => select(isOn ? [...ticked, key] : ticked.filter((other) => other !== key))}
            className="has-checked:bg-sky has-checked:text-sky-fg [contain-intrinsic-height:26px] [content-visibility:auto]"
          >
            <span className="flex items-baseline gap-2">
              <TruncateMiddle className="flex-1">{key}</TruncateMiddle>
              <span className="text-muted text-xs tabular-nums">{count.toLocaleString()}</span>
            </span>
          </Checkbox>
        ))}
        {shown.length === 0 && <p className="p-1.5 text-muted text-sm">No matching values</p>}
        {matches.length > shown.length && (
          <p className="p-1.5 text-muted text-xs">
            {(matches.length - shown.length).toLocaleString()} more: search to find them
          </p>
        )}
      </div>
    </>
  )
}

/** The controls fit the field's current kind, even if the filter was made for another one. */
export const FilterEditor = ({ onClose, ...props }: EditorProps & { onClose: () => void }) => {
  const { filter, field, onChange } = props
  const isWholeDate = hasParseableDates(field) && (filter.dateBucket ?? 'raw') === 'raw'
  const Body = field?.kind === 'measure' ? NumberRange : isWholeDate ? DateRange : ValueList
  return (
    <div className="grid grid-cols-1 gap-2">
      <header className="-mt-1 -mr-1 flex items-center gap-2">
        <Truncate className="flex-1 font-semibold">
          Filter: {nameWithBucket(filter.field, filter.dateBucket)}
        </Truncate>
        <Checkbox checked={filter.enabled} onChange={(enabled) => onChange({ enabled })} className="shrink-0">
          Active
        </Checkbox>
        <IconButton icon={X} size="small" label="Close" onClick={onClose} />
      </header>
      <Body {...props} />
    </div>
  )
}
