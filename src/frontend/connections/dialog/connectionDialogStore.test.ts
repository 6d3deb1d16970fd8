/*
 * Drives the dialog store and the workbench together against a fake back end. A test opens the
 * dialog through the workbench, edits with `change`, runs a handler and then reads the dialog, the
 * workbench and the toasts. Where timing matters, the handler's promise is held back and awaited
 * only after the dialog was edited, closed or opened again, so the order of those lines is what is
 * tested.
 */
import { expect, test, vi } from 'vitest'
import {
  catalogOf,
  createLateReply,
  openSessionOf,
  profileOf,
  startWorkbench,
  tabTitles,
  toastTexts,
} from '@/frontend/state/testing/testWorkbench'
import { useQuestions } from '@/frontend/ui/overlay/confirm'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import type { ConnectionProfileInput } from '@/shared/connections/connectionProfileInput'
import type { ConnectionTestResult } from '@/shared/data/connectionTestResult'
import type { SchemaCatalog } from '@/shared/data/schemaCatalog'
import type { Failure } from '@/shared/outcome'
import { isSignIn, useConnectionDialog } from './connectionDialogStore'

/**
 * Call it anew for each check: it returns the state of that moment, and a kept result would not
 * show later changes.
 */
const dialog = useConnectionDialog.getState

/** A back end that keeps what is saved. */
const startDialog = (answers: Parameters<typeof startWorkbench>[0] = {}) => {
  // Keyed by id, so saving a profile again replaces it instead of adding a second.
  const saved = new Map<string, ConnectionProfile>()
  // An input without an id gets the next number, 'saved-1' while the map is empty. A retry that
  // lost its id would therefore show up as 'saved-2'.
  const save = vi.fn(({ id = `saved-${saved.size + 1}`, name, type, ...input }: ConnectionProfileInput) => {
    const { filePath, username, password } = input
    // Only the fact that a password was sent is kept. An edit that sends undefined to keep its
    // secret is recorded here as having none.
    const profile = { ...profileOf(id), name, type, filePath, username, hasStoredPassword: Boolean(password) }
    saved.set(id, profile)
    return profile
  })
  // The test's own `connections` are spread last and may replace `list` or `save`. If `save` is
  // replaced, the returned mock sees no calls.
  const workbench = startWorkbench({
    ...answers,
    connections: { list: () => [...saved.values()], save, ...answers?.connections },
  })
  return { workbench, saved, save }
}

test('a failed first connect is tried again with the same profile', async () => {
  let password = ''
  const { workbench, saved, save } = startDialog({
    connections: {
      // `connect` receives only the id, so it reads the outer `password` at the time of the call.
      connect: (id) =>
        password === 'right'
          ? { ok: true, catalog: catalogOf(id) }
          : { ok: false, error: 'password authentication failed' },
    },
  })
  workbench().openConnectModal('postgres')
  // Assigns the outer variable instead of declaring a new one; otherwise the fake `connect` would
  // keep seeing ''.
  for (password of ['wrong', 'worse', 'right']) {
    dialog().change({ password })
    await dialog().handleSaveAndConnect()
    const refusal = password === 'right' ? null : { ok: false, error: 'password authentication failed' }
    // For 'right', `refusal` is null and so is the expected result, which means the message of the
    // failed try must be gone.
    expect(dialog().testResult).toEqual(refusal && expect.objectContaining(refusal))
  }
  expect(toastTexts()).toEqual(['Connected to saved-1'])
  expect(save).toHaveBeenCalledTimes(3)
  // Three saves leave one key, because the later tries send the id given by the first.
  expect([...saved.keys()]).toEqual(['saved-1'])
  expect(workbench()).toMatchObject({ connectModalOpen: false, activeConnectionId: 'saved-1' })

  // The remembered id must not reach the next new connection, whose save would then overwrite
  // 'saved-1'.
  workbench().openConnectModal('postgres')
  expect(dialog().saved).toEqual({ kind: 'none' })
})

test('a new server connection without a password turns into a sign-in, which may be left as it is', async () => {
  const { workbench } = startDialog()
  workbench().openConnectModal('mysql')
  // No password was typed, so this first try ends in the sign-in instead of a connection.
  await dialog().handleSaveAndConnect()
  expect(workbench().connectModalOpen).toBe(true)
  expect(isSignIn(dialog())).toBe(true)
  expect(dialog()).toMatchObject({ saving: 'no', form: { username: 'root', password: '' } })

  // Nothing was typed in between. The second try accepts the blank password, so a server that
  // needs none can still be reached.
  await dialog().handleSaveAndConnect()
  expect(workbench()).toMatchObject({ connectModalOpen: false, activeConnectionId: 'saved-1' })
})

test.each([
  ['postgres', { password: 'late', name: 'Mine' }],
  ['sqlite', { filePath: '/data/late.db' }],
] as const)(
  'what is typed into %s while it is saved stays when something else is missing',
  async (type, typed) => {
    const { workbench } = startDialog()
    workbench().openConnectModal(type)
    // Held from before the save to show that `opening` stays the same while `saved` turns into
    // 'edited'.
    const { opening } = dialog()
    // Not awaited, so the typing below happens while the save is still running.
    const saving = dialog().handleSaveAndConnect()
    dialog().change(typed)
    await saving
    // At the call the password or the file path was still missing, so the dialog stays open, now
    // editing the saved profile with the typed text intact.
    expect(dialog()).toMatchObject({ saved: { kind: 'edited' }, saving: 'no', opening, form: typed })
    await dialog().handleSaveAndConnect()
    expect(workbench()).toMatchObject({ connectModalOpen: false, activeConnectionId: 'saved-1' })
  },
)

test('a tunnel without a host is refused for that, and nobody is asked for a password', async () => {
  const error = 'The SSH tunnel needs a host.'
  const { workbench } = startDialog({ connections: { connect: () => ({ ok: false, error }) } })
  workbench().openConnectModal('mysql')
  // The password is blank as well, which alone would lead to the sign-in, as in the mysql test
  // above. Here the refusal has to win.
  dialog().change({ sshEnabled: true })
  await dialog().handleSaveAndConnect()
  expect(isSignIn(dialog())).toBe(false)
  expect(dialog().testResult).toMatchObject({ error })
})

test('a test that was left behind says nothing about the next connection', async () => {
  const { reply, arrive } = createLateReply<ConnectionTestResult>()
  const { workbench } = startDialog({ connections: { test: () => reply } })
  workbench().openConnectModal('postgres')
  // The promise is kept so that the test can outlive its dialog and be awaited after the reply.
  const tested = dialog().handleTest()
  workbench().closeConnectModal()
  workbench().openEditConnectionModal(profileOf('b'))
  // The new opening starts idle although the first request has not been answered yet.
  expect(dialog().testing).toBe(false)
  arrive({ ok: true, latencyMs: 40, serverVersion: '16' })
  await tested
  expect(dialog().testResult).toBeNull()
})

test('who closes the dialog of a slow connect stays where he is, in the next dialog too', async () => {
  const { reply, arrive } = createLateReply<void>()
  const { workbench } = startDialog({
    connections: {
      // Stays pending until `arrive` is called, which leaves time to close the dialog during the
      // connect.
      connect: async (id) => {
        await reply
        return { ok: true, catalog: catalogOf(id) }
      },
    },
  })
  workbench().openConnectModal('sqlite')
  dialog().change({ filePath: '/data/a.db' })
  const connected = dialog().handleSaveAndConnect()
  // Waits until the profile is saved and its connect has begun. Closing at once would test leaving
  // during the save instead.
  await expect.poll(() => workbench().connectingId).toBe('saved-1')
  workbench().closeConnectModal()
  workbench().openConnectModal('mysql')
  dialog().change({ name: 'Half typed' })
  arrive()
  await connected
  // The late success neither closes the mysql dialog nor opens 'saved-1', but it does end the
  // connecting state.
  expect(workbench()).toMatchObject({ connectModalOpen: true, activeConnectionId: null, connectingId: null })
  expect(dialog().form.name).toBe('Half typed')
})

test('the open connection follows what is saved for it: a new name keeps the tabs, another database does not', async () => {
  const connect = vi.fn((id: string) => ({ ok: true, catalog: catalogOf(id) }) as const)
  const getCatalog = vi.fn((id: string) => catalogOf(id, ['New']))
  const { workbench } = startDialog({ connections: { connect }, schema: { getCatalog } })
  // Makes 'a' the open connection and counts as the first `connect` call in the checks below.
  await workbench().connectToProfile('a')
  workbench().openLibraryTab('tables')
  // Each call begins with a fresh `profileOf('a')`, so the second save does not carry the name
  // from the first.
  const save = async (fields: Parameters<ReturnType<typeof dialog>['change']>[0]) => {
    workbench().openEditConnectionModal(profileOf('a'))
    dialog().change(fields)
    await dialog().handleSaveOnly()
  }
  await save({ name: 'Renamed', environment: 'production' })
  // The same database is still meant, so the catalog is read again but `connect` stays at one call
  // and the tab survives.
  expect(getCatalog).toHaveBeenCalledWith('a', true)
  expect([connect.mock.calls.length, tabTitles()]).toEqual([1, ['Tables Library']])

  await save({ filePath: '/data/other.db' })
  // Another file holds other data: a second connect is made and the tabs of the old one are
  // closed.
  expect([connect.mock.calls.length, tabTitles()]).toEqual([2, []])
})

test.each(['handleSaveOnly', 'handleSaveAndConnect'] as const)(
  'a saved database that does not answer leaves none of the old rows in the window: %s',
  async (save) => {
    const connect = vi.fn<(id: string) => { ok: true; catalog: SchemaCatalog } | Failure>()
    // Used up by `connectToProfile`; each later connect gets the refusal set on the next line.
    connect.mockImplementationOnce((id) => ({ ok: true, catalog: catalogOf(id) }))
    connect.mockReturnValue({ ok: false, error: 'No route to host' })
    const { workbench } = startDialog({ connections: { connect } })
    await workbench().connectToProfile('a')
    workbench().openEditConnectionModal(profileOf('a'))
    dialog().change({ filePath: '/data/other.db' })
    await dialog()[save]()
    // The two handlers may report the error in different places, so the toasts and the test result
    // are searched together as one text.
    expect(JSON.stringify([toastTexts(), dialog().testResult])).toContain('No route to host')
    expect(workbench()).toMatchObject({ activeConnectionId: null, catalog: null, activeView: 'home' })
  },
)

test('settings are not saved over a transaction that the user keeps', async () => {
  // The open session on 'a' is what makes the save ask before it goes on.
  const { workbench, save } = startDialog({ connections: { listSessions: () => [openSessionOf('a')] } })
  workbench().openEditConnectionModal(profileOf('a'))
  // Awaiting here would hang, since the save waits for the answer that is given two lines further
  // down.
  const saved = dialog().handleSaveOnly()
  await expect.poll(() => useQuestions.getState().length).toBe(1)
  // Declines, which keeps the transaction and calls the save off.
  useQuestions.getState()[0]?.answer(false)
  await saved
  expect(save).not.toHaveBeenCalled()
  expect([workbench().connectModalOpen, dialog().saving]).toEqual([true, 'no'])
})

test('a failed save keeps the dialog open and says why', async () => {
  const { workbench } = startDialog({
    connections: {
      // Replaces the saving mock of `startDialog`, so nothing is stored.
      save: () => {
        throw new Error('The disk is full.')
      },
    },
  })
  workbench().openEditConnectionModal(profileOf('a'))
  dialog().change({ name: 'Renamed' })
  await dialog().handleSaveOnly()
  expect(toastTexts()).toEqual(['The disk is full.'])
  expect(workbench().connectModalOpen).toBe(true)
  // `saving` has to return to 'no', or the footer's buttons and Enter would stay blocked and the
  // user could not try again.
  expect(dialog()).toMatchObject({ saving: 'no', form: { name: 'Renamed' } })
})

test('a picked file names a connection that has no name yet', async () => {
  const { workbench } = startDialog({ connections: { pickLocalFile: () => '/data/Orders.db' } })
  workbench().openConnectModal('sqlite')
  await dialog().handlePickFile()
  expect(dialog().form).toMatchObject({ name: 'Orders.db', filePath: '/data/Orders.db' })
  dialog().change({ name: 'Mine' })
  // The same path is picked twice, so only the name can show whether a pick overwrites what the
  // user typed.
  await dialog().handlePickFile()
  expect(dialog().form.name).toBe('Mine')
})

test('a success is forgotten once the settings change', async () => {
  const ok = { ok: true, latencyMs: 3, serverVersion: '' } as const
  const { workbench } = startDialog({ connections: { test: () => ok } })
  workbench().openConnectModal('postgres')
  await dialog().handleTest()
  // A name has no bearing on whether the server answers, so the result stays; the host below does,
  // and clears it.
  dialog().change({ name: 'Sales' })
  expect(dialog().testResult).toEqual(ok)
  dialog().change({ host: 'elsewhere' })
  expect(dialog().testResult).toBeNull()
})

test('a test tells nothing about settings that changed while it ran', async () => {
  const { reply, arrive } = createLateReply<ConnectionTestResult>()
  const { workbench } = startDialog({ connections: { test: () => reply } })
  workbench().openConnectModal('postgres')
  const tested = dialog().handleTest()
  // Must come between the start of the test and its reply, so that the success describes the old
  // host.
  dialog().change({ host: 'elsewhere' })
  arrive({ ok: true, latencyMs: 40, serverVersion: '16' })
  await tested
  // The result is dropped, but `testing` must still end, or the test button would stay busy.
  expect(dialog()).toMatchObject({ testing: false, testResult: null })
})

test('a test that fails late says why, unless another engine is chosen by then', async () => {
  const refusal = { ok: false, latencyMs: 0, error: 'No route to host' } as const
  const { workbench } = startDialog({ connections: { test: () => refusal } })
  workbench().openConnectModal('postgres')
  const tested = dialog().handleTest()
  dialog().change({ host: 'elsewhere' })
  await tested
  // Unlike a late success, a refusal is still shown after the host has changed.
  expect(dialog().testResult).toEqual(refusal)

  const testedAgain = dialog().handleTest()
  dialog().selectEngine('mysql')
  await testedAgain
  // The earlier refusal was still in place before this run, so null shows that choosing an engine
  // discards both the old result and the late one.
  expect(dialog().testResult).toBeNull()
})
