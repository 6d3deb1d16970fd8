/*
 * Shows the text-like inputs, mostly wrapped in a labelled Field, as titled examples. Values that
 * can be edited come from Held, which starts from its from value and supplies the setter; inputs
 * that only show a state get a constant value and an empty onChange. Hints and errors are fixed
 * strings given to Field, so nothing here validates what is typed.
 */
import { Folder, Server } from 'lucide-react'
import { Field } from '@/frontend/ui/Field'
import { IconButton } from '@/frontend/ui/IconButton'
import { NumberField } from '@/frontend/ui/NumberField'
import { PasswordField } from '@/frontend/ui/PasswordField'
import { SearchField } from '@/frontend/ui/SearchField'
import { TextArea } from '@/frontend/ui/TextArea'
import { TextField } from '@/frontend/ui/TextField'
import type { KitExample } from './KitPage'
import { Held, Rows } from './layout'

export const fieldExamples: KitExample[] = [
  {
    title: 'Field, TextField',
    // The server error stays whatever host is entered, since it does not depend on the value. The
    // long path runs past the width of an ordinary field and shares its row with the browse
    // button. The last two inputs are controlled with constant text, so they need a handler even
    // though it does nothing.
    show: () => (
      <Rows>
        <Held from="">
          {(name, setName) => (
            <Field label="Connection name" hint="Shown in the sidebar.">
              <TextField value={name} onChange={setName} placeholder="Warehouse" />
            </Field>
          )}
        </Held>
        <Held from="db.example.internal">
          {(host, setHost) => (
            <Field label="Server" error="This server does not answer.">
              <TextField icon={Server} value={host} onChange={setHost} />
            </Field>
          )}
        </Held>
        <Held from="/srv/data/warehouse/archive/2026/quarterly/orders.sqlite">
          {(path, setPath) => (
            <Field label="File">
              <TextField
                value={path}
                onChange={setPath}
                action={<IconButton icon={Folder} label="Browse" size="small" />}
              />
            </Field>
          )}
        </Held>
        <div className="grid grid-cols-2 gap-3">
          <TextField aria-label="Read only" value="Read only" onChange={() => {}} readOnly />
          <TextField aria-label="Disabled" value="Disabled" onChange={() => {}} disabled />
        </div>
      </Rows>
    ),
  },
  {
    title: 'SearchField',
    // Each search field has its own Held, so typing in one leaves the others alone. The first
    // starts with text and the second empty, which shows both states side by side. The quiet
    // variant sits on a shell-coloured background because that is the surface it is shown against.
    show: () => (
      <Rows>
        <Held from="orders">
          {(text, setText) => <SearchField label="Search fields" value={text} onChange={setText} />}
        </Held>
        <Held from="">
          {(text, setText) => (
            <SearchField size="small" label="Search fields" value={text} onChange={setText} />
          )}
        </Held>
        <div className="-mx-2 rounded-lg bg-shell p-2">
          <Held from="">
            {(text, setText) => (
              <SearchField variant="quiet" label="Filter objects" value={text} onChange={setText} />
            )}
          </Held>
        </div>
      </Rows>
    ),
  },
  {
    title: 'NumberField',
    // The limit may be empty, so null is cast to number or null; without the cast the held type
    // would be null alone and the setter would refuse a number. The port is bound to 1 through
    // 65535, the usable TCP range, and the line width moves in halves from 0 to 8. The 45 under
    // the message At most 30 is constant, and no max is passed, so the error can be seen beside
    // the value that breaks it.
    show: () => (
      <Rows>
        <div className="flex gap-2">
          <Held from={5432}>
            {(port, setPort) => (
              <Field label="Port">
                <NumberField className="w-23" value={port} onChange={setPort} min={1} max={65535} />
              </Field>
            )}
          </Held>
          <Held from={0.5}>
            {(width, setWidth) => (
              <Field label="Line">
                <NumberField className="w-23" value={width} onChange={setWidth} min={0} max={8} step={0.5} />
              </Field>
            )}
          </Held>
          <Held from={null as number | null}>
            {(limit, setLimit) => (
              <Field label="Limit">
                <NumberField
                  className="w-23"
                  optional
                  value={limit}
                  onChange={setLimit}
                  min={0}
                  placeholder="None"
                />
              </Field>
            )}
          </Held>
        </div>
        <div className="flex gap-2">
          <Field label="Seconds" error="At most 30">
            <NumberField className="w-23" value={45} onChange={() => {}} />
          </Field>
          <Field label="Disabled">
            <NumberField className="w-23" value={12} onChange={() => {}} disabled />
          </Field>
        </div>
      </Rows>
    ),
  },
  {
    title: 'PasswordField, TextArea',
    // The text area starts at two rows and empty, so both its placeholder and its growth can be
    // tried by typing.
    show: () => (
      <Rows>
        <Held from="correct horse">
          {(secret, setSecret) => (
            <Field label="Password">
              <PasswordField value={secret} onChange={setSecret} />
            </Field>
          )}
        </Held>
        <Held from="">
          {(text, setText) => (
            <Field label="Description" hint="Grows with its text.">
              <TextArea rows={2} value={text} onChange={setText} placeholder="What this query answers" />
            </Field>
          )}
        </Held>
      </Rows>
    ),
  },
]
