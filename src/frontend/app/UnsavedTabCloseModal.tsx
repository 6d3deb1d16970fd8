/*
 * Asks what to do with unsaved work and passes the answer back to the store. A pending prompt in
 * the store mounts the dialog; cancel, discard and save each call a store action, and the dialog
 * goes away when the prompt is cleared. The wording is worked out by plain functions from the tabs
 * concerned, the cause of the closing, and whether a table holds nothing but a filled-in form.
 */
import { Trash2, TriangleAlert } from 'lucide-react'
import { useState } from 'react'
import { findSession, holdsOnlyForms } from '@/frontend/state/workbench/tableGrid/gridSessions'
import { isSending } from '@/frontend/state/workbench/tableGrid/tableGridSession'
import type { PendingTabClosePrompt } from '@/frontend/state/workbench/tabs/tabClosePrompt'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Button } from '@/frontend/ui/Button'
import { Dialog } from '@/frontend/ui/overlay/Dialog'
import { Tag } from '@/frontend/ui/Tag'
import { TruncateMiddle } from '@/frontend/ui/TruncateMiddle'

/**
 * The order of the cases matters: a cause from outside wins over the rest, then a form, then one
 * tab against several. With a cause of "Import" and two tabs the text begins "Import closes these
 * tabs."
 */
const describeLoss = ({ dirtyTabs, change }: PendingTabClosePrompt, isForm: boolean): string => {
  const isOne = dirtyTabs.length === 1
  const hasTableEdit = dirtyTabs.some(({ kind }) => kind === 'table')
  if (change) {
    return `${change.cause} closes ${isOne ? 'this tab' : 'these tabs'}. Changes that you don't save will be lost.`
  }
  if (isForm) {
    return 'A change to this table is filled in, but not applied. Apply it or disregard it before closing.'
  }
  if (isOne) {
    return hasTableEdit
      ? 'This table has unsaved inline cell edits. Review and apply your changes or disregard them before closing.'
      : 'Your unsaved changes will be lost if you close this tab without saving.'
  }
  // One table among several tabs is enough for the first text: a query and a table together
  // mention staged table edits.
  return hasTableEdit
    ? 'These tabs have unsaved changes (including staged table edits). Save your work or disregard changes to close them.'
    : 'Your unsaved changes in these tabs will be lost if you close them without saving.'
}

/** What the dialog about unsaved work says. Tabs without any play no part in it. */
const closeQuestion = (prompt: PendingTabClosePrompt, isForm: boolean) => {
  const [first, ...others] = prompt.dirtyTabs
  // The check for undefined covers an empty list and lets TypeScript accept first.title below. One
  // table tab titled "Orders" gives 'Save changes to "Orders"?' with 'Review & Save Edits'; three
  // tabs give 'Save changes to 3 tabs?' with 'Save All & Close'.
  const isOne = first !== undefined && others.length === 0
  const saveTable = isForm ? 'Review Change' : 'Review & Save Edits'
  const saveOne = first?.kind === 'table' ? saveTable : 'Save & Close'
  return {
    title: isOne ? `Save changes to "${first.title}"?` : `Save changes to ${prompt.dirtyTabs.length} tabs?`,
    description: describeLoss(prompt, isForm),
    save: isOne ? saveOne : 'Save All & Close',
  }
}

const Question = (prompt: PendingTabClosePrompt) => {
  const { dirtyTabs } = prompt
  const [first, ...others] = dirtyTabs
  // True for a single table tab at most, so the form wording needs no plural.
  const isForm = useWorkbenchStore(
    (state) => others.length === 0 && first?.kind === 'table' && holdsOnlyForms(state, first.tableFullName),
  )
  // Looks at the grid sessions themselves, so it also sees edits that were being sent before this
  // dialog opened. Tabs of other kinds, and tables without a session, count as not sending.
  const isBeingSaved = useWorkbenchStore((state) =>
    dirtyTabs.some((tab) => {
      const session = tab.kind === 'table' && findSession(state, tab.tableFullName)
      return session && isSending(session)
    }),
  )
  // Covers a save started from this dialog, whereas isBeingSaved covers the sending of table
  // edits. Either one holds back the discard button.
  const [saving, setSaving] = useState(false)
  const stay = useWorkbenchStore((state) => state.dismissPendingTabClose)
  const discard = useWorkbenchStore((state) => state.confirmDiscardAndCloseTabs)
  const save = useWorkbenchStore((state) => state.confirmSaveAndCloseTabs)
  const { title, description, save: saveLabel } = closeQuestion(prompt, isForm)
  return (
    <Dialog
      icon={TriangleAlert}
      tone="amber"
      title={title}
      description={description}
      busy={saving}
      closeLabel="Cancel"
      footer={
        <Button variant="discard" icon={Trash2} disabled={saving} busy={isBeingSaved} onClick={discard}>
          {isBeingSaved ? 'Saving…' : 'Disregard Changes'}
        </Button>
      }
      submit={{
        label: saving ? 'Saving…' : saveLabel,
        run: async () => {
          setSaving(true)
          // The finally also runs when saving fails, so the dialog can be used again; the
          // rejection still reaches whoever called run.
          await save().finally(() => setSaving(false))
        },
      }}
      onClose={stay}
    >
      {dirtyTabs.length > 1 && (
        <ul className="max-h-36 overflow-y-auto rounded-lg border border-line bg-subtle py-1">
          {dirtyTabs.map(({ id, title, kind }) => (
            <li key={id} className="flex h-7 items-center gap-3 px-2.5">
              <TruncateMiddle className="flex-1">{title}</TruncateMiddle>
              <Tag tone="amber">{kind}</Tag>
            </li>
          ))}
        </ul>
      )}
    </Dialog>
  )
}

/** Asks about unsaved work before tabs close or a connection is left. */
export const UnsavedTabCloseModal = () => {
  const prompt = useWorkbenchStore((state) => state.pendingTabClosePrompt)
  // Question is mounted only while there is a prompt, so its saving state starts as false again
  // after the prompt has been cleared.
  return prompt && <Question {...prompt} />
}
