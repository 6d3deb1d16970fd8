/*
 * Shows dialogs, a drawer and confirmations, each opened by a button and each reporting back
 * through a toast or by closing. Dialogs and the drawer are mounted only while their open state
 * says so, and they ask to be closed through onClose, which clears that state in the parent.
 * Confirmations need no such state: confirm is awaited in the click handler and its answer goes to
 * tell.
 */
import { useState } from 'react'
import { Button } from '@/frontend/ui/Button'
import { Field } from '@/frontend/ui/Field'
import { confirm } from '@/frontend/ui/overlay/confirm'
import { Dialog } from '@/frontend/ui/overlay/Dialog'
import { Drawer } from '@/frontend/ui/overlay/Drawer'
import { Menu } from '@/frontend/ui/overlay/Menu'
import { toast } from '@/frontend/ui/overlay/toast'
import { TextField } from '@/frontend/ui/TextField'
import type { KitExample } from './KitPage'

const RenameDialog = ({ onClose }: { onClose: () => void }) => {
  const [name, setName] = useState('Monthly Revenue')
  const [busy, setBusy] = useState(false)
  // Stands in for a slow request: busy is set at once, and after 1.2 seconds the dialog closes and
  // the toast appears. The toast uses the name from the render in which save was started, so later
  // edits do not reach it.
  const save = () => {
    setBusy(true)
    setTimeout(() => {
      onClose()
      toast.success(`Renamed to ${name}`)
    }, 1200)
  }
  return (
    <Dialog
      title="Rename query"
      description="Insights and worksheets that use it follow the new name."
      size="sm"
      busy={busy}
      submit={{ label: 'Rename', disabled: name.trim() === '', run: save }}
      onClose={onClose}
    >
      <Field label="Name">
        <TextField value={name} onChange={setName} />
      </Field>
    </Dialog>
  )
}

/**
 * The 24 paragraphs make the body long enough to need scrolling. The index starts at 0 and the
 * text adds 1, giving Week 1 to Week 24, and each string also serves as a unique key.
 */
const LongDialog = ({ onClose }: { onClose: () => void }) => (
  <Dialog
    title="What changed"
    size="lg"
    footer={
      <Menu
        trigger={
          <Button variant="quiet" menu>
            Export
          </Button>
        }
        entries={[
          { label: 'As text', onSelect: () => toast.info('Copied as text') },
          { label: 'As a file', onSelect: () => toast.error('The folder is read-only') },
        ]}
      />
    }
    cancel={null}
    submit={{ label: 'Done', run: onClose }}
    onClose={onClose}
  >
    <div className="flex flex-col gap-3 text-secondary">
      {Array.from({ length: 24 }, (_, week) => `Week ${week + 1}`).map((week) => (
        <p key={week}>
          <strong className="font-medium text-strong">{week}.</strong> Orders are read in the order of their
          date, and cancelled ones no longer count towards the revenue of their month.
        </p>
      ))}
    </div>
  </Dialog>
)

/**
 * One state value covers both dialogs, so they cannot be open together. Closing unmounts the
 * dialog and drops its state: a reopened rename dialog starts again from Monthly Revenue.
 */
const Dialogs = () => {
  const [open, setOpen] = useState<'rename' | 'long' | null>(null)
  const close = () => setOpen(null)
  return (
    <div className="flex gap-2">
      <Button onClick={() => setOpen('rename')}>Rename…</Button>
      <Button onClick={() => setOpen('long')}>Long text…</Button>
      {open === 'rename' && <RenameDialog onClose={close} />}
      {open === 'long' && <LongDialog onClose={close} />}
    </div>
  )
}

/**
 * The name is kept here rather than inside the drawer, so typed text outlives closing, unlike in
 * the rename dialog. Apply and close run the same function.
 */
const EditColumn = () => {
  const [open, setOpen] = useState(false)
  const [name, setName] = useState('OrderDate')
  const close = () => setOpen(false)
  return (
    <>
      <Button onClick={() => setOpen(true)}>Edit column…</Button>
      {open && (
        <Drawer
          title="OrderDate"
          description="Column of Orders"
          submit={{ label: 'Apply', run: close }}
          onClose={close}
        >
          <Field label="Name">
            <TextField value={name} onChange={setName} />
          </Field>
        </Drawer>
      )}
    </>
  )
}

const tell = (yes: boolean) => toast.info(yes ? 'Answered yes' : 'Answered no')

export const dialogExamples: KitExample[] = [
  { title: 'Dialog', show: Dialogs },
  { title: 'Drawer', show: EditColumn },
  {
    title: 'Confirm',
    // Both handlers wait for the user's answer before tell shows it. Only the second question sets
    // danger, for the action that cannot be undone.
    show: () => (
      <div className="flex gap-2">
        <Button
          onClick={async () =>
            tell(
              await confirm({
                title: 'Close without saving?',
                text: 'Monthly_Revenue has changes that are not saved yet.',
                confirm: 'Discard changes',
              }),
            )
          }
        >
          Discard…
        </Button>
        <Button
          onClick={async () =>
            tell(
              await confirm({
                title: 'Drop the table Orders?',
                text: 'Its 3,600 rows are deleted from the database. This cannot be undone.',
                confirm: 'Drop table',
                danger: true,
              }),
            )
          }
        >
          Drop…
        </Button>
      </div>
    ),
  },
]
