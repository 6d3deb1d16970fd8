import { Calendar, Hash, Type } from 'lucide-react'
import { useState } from 'react'
import { Field } from '@/frontend/ui/Field'
import { Combobox } from '@/frontend/ui/overlay/Combobox'
import { Select } from '@/frontend/ui/overlay/Select'
import type { KitExample } from './KitPage'

const fields = [
  {
    label: 'Measures',
    options: [
      { value: 'revenue', label: 'Revenue', icon: Hash },
      { value: 'quantity', label: 'Quantity', icon: Hash },
    ],
  },
  {
    label: 'Dimensions',
    options: [
      { value: 'segment', label: 'Segment', icon: Type },
      { value: 'status', label: 'Status', icon: Type, disabled: true },
      { value: 'date', label: 'OrderDate', icon: Calendar },
    ],
  },
]

const joins = [
  { value: 'inner', label: 'Inner join', description: 'Only rows that match on both sides' },
  { value: 'left', label: 'Left join', description: 'All rows of the first table' },
  { value: 'full', label: 'Full join', description: 'All rows of both tables' },
]

const limits = ['100', '1,000', '5,000', '50,000'].map((value) => ({ value, label: `${value} rows` }))

const zones = Intl.supportedValuesOf('timeZone').map((value) => ({
  value,
  label: value.replaceAll('_', ' '),
}))

const Selects = () => {
  const [field, setField] = useState('revenue')
  const [join, setJoin] = useState<string>()
  const [limit, setLimit] = useState('5,000')
  return (
    <div className="flex flex-col gap-3">
      <Field label="Field">
        <Select options={fields} value={field} onChange={setField} />
      </Field>
      <Field label="Join" error={join ? undefined : 'Choose how the tables meet'}>
        <Select options={joins} value={join} onChange={setJoin} />
      </Field>
      <div className="flex flex-wrap items-center gap-2">
        <Select label="Row limit" variant="quiet" options={limits} value={limit} onChange={setLimit} />
        <Select label="Row limit" size="small" options={limits} value={limit} onChange={setLimit} />
        <Select label="Row limit" disabled options={limits} value={limit} onChange={setLimit} />
      </div>
    </div>
  )
}

const Comboboxes = () => {
  const [zone, setZone] = useState('Europe/Berlin')
  const [schema, setSchema] = useState('sales')
  return (
    <div className="flex flex-col gap-3">
      <Field label="Time zone">
        <Combobox options={zones} value={zone} onChange={setZone} />
      </Field>
      <Field label="Schema" hint="A new name creates it.">
        <Combobox
          free
          options={['main', 'sales', 'staging'].map((value) => ({ value, label: value }))}
          value={schema}
          onChange={setSchema}
        />
      </Field>
    </div>
  )
}

export const selectExamples: KitExample[] = [
  { title: 'Select', show: Selects },
  { title: 'Combobox', show: Comboboxes },
]
