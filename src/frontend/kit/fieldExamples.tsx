/*
 * One example with the text fields, the search fields and the segmented control, stacked in a
 * single component. Values that can be edited live in its local state; fields that only show a
 * look, such as an error or a long path, have a fixed value and a handler that does nothing.
 */
import { Folder, Server } from 'lucide-react'
import { useState } from 'react'
import { Field } from '@/frontend/ui/Field'
import { IconButton } from '@/frontend/ui/IconButton'
import { SearchField } from '@/frontend/ui/SearchField'
import { SegmentedControl } from '@/frontend/ui/SegmentedControl'
import { TextField } from '@/frontend/ui/TextField'
import type { KitExample } from './KitPage'
import { Rows } from './Rows'

const Texts = () => {
  // Starts empty, so that the placeholder is seen first.
  const [text, setText] = useState('')
  // Starts filled, to show the field with a search in it.
  const [search, setSearch] = useState('orders')
  // The type argument keeps the state to the three option values; without it the type would widen
  // to `string`.
  const [role, setRole] = useState<'developer' | 'analyst' | 'dba'>('developer')
  return (
    <Rows>
      <Field label="Connection name" required hint="Shown in the sidebar.">
        <TextField value={text} onChange={setText} placeholder="Warehouse" />
      </Field>
      <Field label="Server" error="This server does not answer.">
        <TextField value="db.example.internal" onChange={() => {}} icon={Server} />
      </Field>
      <Field label="File">
        <TextField
          value="/srv/data/a/very/long/path/that/will/not/fit/into/the/field.sqlite"
          onChange={() => {}}
          action={<IconButton icon={Folder} label="Browse" size="small" />}
        />
      </Field>
      <TextField value="" onChange={() => {}} placeholder="Disabled" disabled />
      <SearchField label="Filter objects" value={search} onChange={setSearch} />
      <SearchField label="Filter objects" value="" onChange={setSearch} size="small" />
      <SegmentedControl
        label="Role"
        value={role}
        onChange={setRole}
        options={[
          { value: 'developer', label: 'Developer' },
          { value: 'analyst', label: 'Analyst' },
          { value: 'dba', label: 'DBA' },
        ]}
      />
    </Rows>
  )
}

/**
 * `Texts` is passed itself, not called: the page draws it as a component, which its hooks need.
 */
export const fieldExamples: KitExample[] = [{ title: 'Field, TextField, SearchField', show: Texts }]
