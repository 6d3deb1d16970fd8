import { create } from 'zustand'
import { pickFile } from '@/frontend/shell/fileDialog/fileDialogStore'
import { shellFiles } from '@/frontend/shell/fileDialog/shellFiles'
import { reportFailure, showToast } from '@/frontend/shell/toasts'
import { workbench } from '@/frontend/shell/workbench'
import type { WorkbenchState } from '@/frontend/state/workbench/workbenchState'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { ConnectionSecrets } from '@/shared/connections/connectionSecrets'
import { requiresServerCredentials } from '@/shared/connections/requiresServerCredentials'
import type { ConnectionTestResult } from '@/shared/data/connectionTestResult'
import { type DataSourceType, isFileBasedDataSource } from '@/shared/data/dataSourceType'
import { extractErrorMessage } from '@/shared/errorMessage'
import { fileNameOf } from '@/shared/fileNameOf'
import { isSameData } from '@/shared/isSameData'
import { createLatestRequest } from '@/shared/latestRequest'
import { buildInput, identityOf, type SavedConnection } from './buildInput'
import { type ConnectionForm, formOfProfile, newConnectionForm, withEngine } from './connectionForm'
import { leadsElsewhere, leaveOldRows, mayReplace, reconnect } from './openConnection'

/** Begins at the key in use, else in the folder where the system's own tools keep them. */
const pickPrivateKey = async (current: string): Promise<string | null> => {
  const { path, kind } = await shellFiles.resolvePath(current.trim() || '~/.ssh', '/')
  return pickFile({
    title: 'Choose a private key',
    defaultPath: kind === 'missing' ? undefined : path,
  })
}

interface ConnectionDialogState {
  /** Raised each time the dialog opens, so that the view begins anew. */
  opening: number
  saved: SavedConnection
  /** Opened for the credentials of a saved server connection. */
  asksCredentials: boolean
  form: ConnectionForm
  testing: boolean
  saving: 'no' | 'only' | 'toConnect'
  testResult: ConnectionTestResult | null
}

interface ConnectionDialogActions {
  start: (workbenchState: WorkbenchState) => void
  /** Closes the dialog, and so gives up the connection that it is opening. */
  leave: () => void
  change: (fields: Partial<ConnectionForm>) => void
  selectEngine: (type: DataSourceType) => void
  handlePickFile: () => Promise<void>
  handlePickKey: () => Promise<void>
  handleTest: () => Promise<void>
  handleSaveOnly: () => Promise<void>
  handleSaveAndConnect: () => Promise<void>
}

const SAVE_FAILED = 'Failed to save connection'
const PICK_FAILED = 'Failed to choose a file'

export const NO_KEYCHAIN_NOTE = 'This computer has no keychain: the password lasts until the program ends.'

const losesSecret = ({ password, sshPassword, sshPassphrase }: ConnectionSecrets): boolean =>
  Boolean(password || sshPassword || sshPassphrase) && !useWorkbenchStore.getState().secretEncryptionAvailable

/**
 * What a test says once the form has changed: an error stays in view while the user corrects it, a success doesn't
 * apply to new settings, and neither to another engine.
 */
const stillApplying = (result: ConnectionTestResult, tested: ConnectionForm, form: ConnectionForm) => {
  const { name, environment, sourceType } = form
  const applies = result.ok
    ? isSameData({ ...tested, name, environment }, form)
    : tested.sourceType === sourceType
  return applies ? result : null
}

const changedFields = (before: ConnectionForm, form: ConnectionForm) => {
  const old = new Map<string, unknown>(Object.entries(before))
  return Object.fromEntries(Object.entries(form).filter(([field, value]) => value !== old.get(field)))
}

/** The connection dialog's fields and what it is busy with. It starts afresh whenever the workbench opens it. */
export const useConnectionDialog = create<ConnectionDialogState & ConnectionDialogActions>((set, get) => {
  const openings = createLatestRequest()
  const input = () => buildInput(get().form, get().saved)
  /** The form as "Save & Connect" was pressed. */
  let sent: ConnectionForm | undefined

  return {
    opening: 0,
    saved: { kind: 'none' },
    asksCredentials: false,
    form: newConnectionForm('sqlserver', 'local'),
    testing: false,
    saving: 'no',
    testResult: null,

    start: ({ editingConnection: profile, connectInitialType, connectSignInMode }) => {
      openings.begin()
      const { saving, saved, form } = get()
      // A connection that lacks something comes back, and what was typed since it was sent stays.
      const isBack = saving === 'toConnect' && profile !== null && profile.id === identityOf(saved).id
      const typed = isBack && sent ? changedFields(sent, form) : {}
      set(({ opening }) => ({
        // Without a new beginning the focus stays in the field.
        opening: opening + Number(Object.keys(typed).length === 0),
        testing: false,
        saving: 'no',
        testResult: null,
        ...(profile
          ? {
              saved: { kind: 'edited', profile },
              asksCredentials: connectSignInMode || requiresServerCredentials(profile),
              form: { ...formOfProfile(profile), ...typed },
            }
          : {
              saved: { kind: 'none' },
              asksCredentials: false,
              form: newConnectionForm(connectInitialType ?? 'sqlserver', form.environment),
            }),
      }))
    },

    leave: () => {
      openings.begin()
      if (get().saving === 'toConnect') useWorkbenchStore.getState().stayOnConnection()
      set({ saving: 'no' })
    },

    change: (fields) =>
      set(({ form, testResult }) => {
        const changed = {
          ...form,
          ...(fields.password && { clearStoredPassword: false }),
          ...(fields.sshPassword && { clearStoredSshPassword: false }),
          ...(fields.sshPassphrase && { clearStoredSshPassphrase: false }),
          ...fields,
        }
        return { form: changed, testResult: testResult && stillApplying(testResult, form, changed) }
      }),

    selectEngine: (type) =>
      set(({ form, saved }) => ({
        form: withEngine(form, type, saved.kind === 'edited'),
        testResult: null,
      })),

    handlePickFile: async () => {
      const isCurrent = openings.watch()
      try {
        const filePath = await workbench.connections.pickLocalFile(get().form.sourceType)
        if (!filePath || !isCurrent()) return
        const { form } = get()
        const name = form.name.trim() ? form.name : fileNameOf(filePath)
        set({ form: { ...form, filePath, name }, testResult: null })
      } catch (error) {
        reportFailure(error, PICK_FAILED)
      }
    },

    handlePickKey: async () => {
      const isCurrent = openings.watch()
      try {
        const sshKeyPath = await pickPrivateKey(get().form.sshKeyPath)
        if (sshKeyPath && isCurrent()) get().change({ sshKeyPath })
      } catch (error) {
        reportFailure(error, PICK_FAILED)
      }
    },

    handleTest: async () => {
      const isCurrent = openings.watch()
      const { form: tested } = get()
      set({ testing: true, testResult: null })
      const testResult = await workbench.connections.test(input()).catch(
        (error): ConnectionTestResult => ({
          ok: false,
          latencyMs: 0,
          error: extractErrorMessage(error) || 'Test failed',
        }),
      )
      if (isCurrent()) set({ testing: false, testResult: stillApplying(testResult, tested, get().form) })
    },

    handleSaveOnly: async () => {
      const isCurrent = openings.watch()
      const { refreshConnections, closeConnectModal } = useWorkbenchStore.getState()
      const { saved } = get()
      if (saved.kind !== 'edited') return
      set({ saving: 'only' })
      try {
        const given = input()
        const givenUp = new Map<string, unknown>()
        const leaves = leadsElsewhere(saved.profile, given)
        if (!(await mayReplace(saved.profile, leaves, givenUp))) return
        const profile = await workbench.connections.save(given)
        await refreshConnections()
        const note = losesSecret(given) ? `\n${NO_KEYCHAIN_NOTE}` : ''
        showToast(`Saved changes to ${profile.name}${note}`, 'success')
        if (isCurrent()) closeConnectModal()
        await reconnect(profile, leaves, givenUp)
      } catch (error) {
        reportFailure(error, SAVE_FAILED)
      } finally {
        if (isCurrent()) set({ saving: 'no' })
      }
    },

    handleSaveAndConnect: async () => {
      const isCurrent = openings.watch()
      const { refreshConnections, connectToProfile, closeConnectModal } = useWorkbenchStore.getState()
      sent = get().form
      const { username, sshEnabled, sshHost } = sent
      // A user who leaves the password empty when asked for it has a server that needs none. And what a tunnel
      // without a host lacks is not a password.
      const asIs = (isSignIn(get()) && username.trim() !== '') || (sshEnabled && sshHost.trim() === '')
      const onFailure = (error: string) => {
        if (isCurrent()) set({ testResult: { ok: false, latencyMs: 0, error } })
        else showToast(error, 'error')
      }
      set({ saving: 'toConnect', testResult: null })
      try {
        const given = input()
        const { saved } = get()
        const givenUp = new Map<string, unknown>()
        if (saved.kind === 'edited' && !(await mayReplace(saved.profile, true, givenUp))) return
        const profile = await workbench.connections.save(given)
        const { id, name } = profile
        // Should the connect fail, the next try saves over this profile instead of adding another.
        if (isCurrent() && get().saved.kind === 'none') set({ saved: { kind: 'firstSave', id } })
        await refreshConnections()
        // The dialog may have turned to another connection. Connecting this one could ask for more in it.
        if (!isCurrent()) return
        if (!(await connectToProfile(id, { asIs, givenUp, onFailure }))) {
          if (saved.kind === 'edited' && leadsElsewhere(saved.profile, given))
            await leaveOldRows(profile, givenUp)
          return
        }
        if (isCurrent()) {
          set({ saving: 'no' })
          closeConnectModal()
        }
        const shownName = useWorkbenchStore.getState().catalog?.databaseName ?? name
        if (losesSecret(given)) showToast(`Connected to ${shownName}\n${NO_KEYCHAIN_NOTE}`, 'success')
      } catch (error) {
        onFailure(extractErrorMessage(error) || SAVE_FAILED)
      } finally {
        if (isCurrent()) set({ saving: 'no' })
      }
    },
  }
})

/** Whether the dialog asks only for what is missing to sign in, whatever else can be changed in it. */
export const isSignIn = ({ asksCredentials, form }: ConnectionDialogState): boolean =>
  asksCredentials && !isFileBasedDataSource(form.sourceType)

const isOpenedAnew = (now: WorkbenchState, before: WorkbenchState) =>
  now.connectModalOpen &&
  (!before.connectModalOpen ||
    now.connectInitialType !== before.connectInitialType ||
    now.editingConnection !== before.editingConnection ||
    now.connectSignInMode !== before.connectSignInMode)

useWorkbenchStore.subscribe((now, before) => {
  if (isOpenedAnew(now, before)) useConnectionDialog.getState().start(now)
  else if (before.connectModalOpen && !now.connectModalOpen) useConnectionDialog.getState().leave()
})
// This module loads when the dialog first opens, so it misses that change of the store.
if (useWorkbenchStore.getState().connectModalOpen)
  useConnectionDialog.getState().start(useWorkbenchStore.getState())
