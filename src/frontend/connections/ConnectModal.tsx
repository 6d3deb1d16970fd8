/*
 * Lays out the dialog in which a connection is made, edited or signed in to. The draft lives in
 * the connection dialog store: the content reads the form from there and hands edits back through
 * `change`. The form's source type picks the engine, which in turn decides the icon, the heading
 * and whether file or server fields are drawn. Closing goes through the workbench store, with one
 * function for the surface, the close button and the footer's cancel.
 */
import { KeyRound, X } from 'lucide-react'
import { useEffect, useId, useRef } from 'react'
import { getEngineIcon } from '@/frontend/common/engineIcons'
import { useHasKeychain } from '@/frontend/state/useHasKeychain'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Field } from '@/frontend/ui/Field'
import { IconButton } from '@/frontend/ui/IconButton'
import { focusFirst } from '@/frontend/ui/overlay/focusFirst'
import { ModalSurface } from '@/frontend/ui/overlay/ModalSurface'
import { TextField } from '@/frontend/ui/TextField'
import { isSignIn, useConnectionDialog } from './dialog/connectionDialogStore'
import { DialogFooter } from './dialog/DialogFooter'
import { EngineList } from './dialog/EngineList'
import { EnvironmentPicker } from './dialog/EnvironmentPicker'
import { FileFields } from './dialog/FileFields'
import { AUTOFOCUS, firstFocus } from './dialog/firstFocus'
import { ServerFields } from './dialog/ServerFields'
import { TestResult } from './dialog/TestResult'
import { engineOf } from './engineOptions'

/**
 * Keyed by the mode that `Content` works out. `heading` puts the engine's label into the text:
 * "MySQL" in the mode `edit` gives "Edit MySQL Connection".
 */
const titles = {
  signIn: { title: 'Sign In to Source', heading: (label: string) => `Sign In to ${label} Connection` },
  edit: { title: 'Edit Connection', heading: (label: string) => `Edit ${label} Connection` },
  new: { title: 'Connect to Data Source', heading: (label: string) => `Connect to ${label}` },
}

const Content = ({ id, onClose }: { id: string; onClose: () => void }) => {
  const ref = useRef<HTMLDivElement>(null)
  // The whole state is kept at hand, since `isSignIn` and `firstFocus` are asked with it and not
  // with single fields.
  const dialog = useConnectionDialog()
  const { opening, form, change, testResult } = dialog
  const engine = engineOf(form.sourceType)
  const EngineIcon = getEngineIcon(form.sourceType)
  // The order matters: signing in is asked first and so wins even where `saved.kind` is 'edited'.
  // What is neither counts as new.
  const mode = isSignIn(dialog) ? 'signIn' : dialog.saved.kind === 'edited' ? 'edit' : 'new'
  const { title, heading } = titles[mode]
  const hasKeychain = useHasKeychain()
  // Changes only the wording of the sign-in notice: "Imported from project — enter your…" if true,
  // "Enter your…" if not.
  const isFromProject = useWorkbenchStore((state) => state.connectionMode === 'needs_auth')

  // The open dialog may turn to another connection, and then begins anew.
  // biome-ignore lint/correctness/useExhaustiveDependencies: each opening has its own beginning
  useEffect(() => {
    // Effects run after the fields are in the document, so there is something to focus. The effect
    // depends on `opening` and not on the form: focusing again at each edit would pull the cursor
    // out of the field being typed in.
    if (ref.current) focusFirst(ref.current)
  }, [opening])

  return (
    <div
      ref={ref}
      className="grid min-h-0 flex-1 grid-cols-[208px_minmax(0,1fr)] @max-2xl:grid-cols-1 @max-2xl:grid-rows-[auto_minmax(0,1fr)]"
    >
      <div className="overflow-y-auto border-line border-r bg-subtle px-2 py-4 @max-2xl:border-r-0 @max-2xl:border-b">
        <h2 id={`${id}-title`} className="px-1.5 pb-3 font-semibold text-lg tracking-tight">
          {title}
        </h2>
        <EngineList />
      </div>
      <div className="grid min-h-0 grid-rows-[auto_minmax(0,1fr)_auto]">
        <header className="flex items-center gap-2 py-3 pr-3 pl-5">
          <EngineIcon className="size-4 text-accent" />
          <h3 className="min-w-0 flex-1 truncate font-semibold">{heading(engine.label)}</h3>
          <IconButton icon={X} label="Close modal" onClick={onClose} />
        </header>
        <div className="flex flex-col gap-4 overflow-y-auto overscroll-contain px-5 pt-1 pb-5">
          {mode === 'signIn' && (
            <div className="flex gap-2 rounded-lg bg-sky px-3 py-2 text-sky-fg">
              <KeyRound className="my-0.75" />
              {isFromProject && 'Imported from project — '}
              {isFromProject ? 'enter' : 'Enter'} your username &amp; password to connect.
              {hasKeychain && ' Credentials are stored securely on this computer only.'}
            </div>
          )}
          <div className="grid grid-cols-[minmax(0,1fr)_auto] gap-3">
            <Field label="Connection Name">
              <TextField
                value={form.name}
                onChange={(name) => change({ name })}
                placeholder={engine.category === 'file' ? 'Q4 Sales Spreadsheet' : 'Acme Staging — ZozorUD'}
                {...(firstFocus(dialog) === 'name' && AUTOFOCUS)}
              />
            </Field>
            <Field label="Environment">
              <EnvironmentPicker
                value={form.environment}
                onChange={(environment) => change({ environment })}
              />
            </Field>
          </div>
          {engine.category === 'file' ? <FileFields engine={engine} /> : <ServerFields engine={engine} />}
          {testResult && <TestResult result={testResult} />}
        </div>
        <DialogFooter onCancel={onClose} />
      </div>
    </div>
  )
}

/** Where a connection is made, edited or signed in to. */
export const ConnectModal = () => {
  // Shared by the surface and the content, which appends `-title` for its heading; `useId` keeps
  // it unique in the page.
  const id = useId()
  const close = useWorkbenchStore((state) => state.closeConnectModal)
  return (
    <ModalSurface
      id={id}
      onClose={close}
      className="@container m-auto h-145 max-h-[88%] w-200 max-w-[calc(100%-48px)] rounded-2xl starting:open:scale-98"
    >
      <Content id={id} onClose={close} />
    </ModalSurface>
  )
}
