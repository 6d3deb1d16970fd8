/*
 * Opens a connection and brings the workspace over to it. The user may first be asked for
 * credentials or a file, and must agree to leave the current workspace; then the back end
 * connects. A profile that is already active but offline goes live in place, while another one
 * resets the workspace. Much can change during each wait, so the function checks again after it
 * whether this attempt is still the latest. It returns true only if the connection is still active
 * once its items have loaded.
 */
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { showToast } from '@/frontend/shell/toasts'
import { workbench } from '@/frontend/shell/workbench'
import type { GetWorkbench, SetWorkbench } from '@/frontend/state/workbench/actionGroup'
import { drawSalesCanvas } from '@/frontend/state/workbench/wizard/salesCanvas'
import type { ConnectOptions } from '@/frontend/state/workbench/workbenchActions'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import { lacksDataFile } from '@/shared/connections/lacksDataFile'
import { requiresServerCredentials } from '@/shared/connections/requiresServerCredentials'
import { extractErrorMessage } from '@/shared/errorMessage'
import { expectConnection, mayLeaveWorkspace, takeTurn } from './connectionChange'
import { loadConnectionItems } from './loadConnectionItems'
import { resetWorkspace } from './resetWorkspace'
import { readOpenTransactions } from './userSessions'

const STILL_OPEN = 'A transaction is still open here: COMMIT or ROLLBACK ends it.'

/** Opens the connection dialog where the user must add something first. */
const asksUserFirst = (profile: ConnectionProfile, get: GetWorkbench, asIs: boolean): boolean => {
  // With asIs the sign-in is skipped, but a missing data file still stops the attempt.
  if (!asIs && requiresServerCredentials(profile)) {
    get().openSignInConnectionModal(profile)
    return true
  }
  const lacksFile = lacksDataFile(profile) && !profile.isSample
  if (lacksFile) {
    get().openEditConnectionModal(profile)
    showToast('Locate the local data file to connect.')
  }
  return lacksFile
}

/** Shows why the connection failed, with a button to edit it unless the dialog is open already. */
const showFailure = (error: string, profile: ConnectionProfile | undefined, get: GetWorkbench) => {
  const { connectModalOpen, openEditConnectionModal } = get()
  const edit =
    profile && !connectModalOpen
      ? { label: 'Edit', onClick: () => openEditConnectionModal(profile) }
      : undefined
  showToast(error, 'error', edit)
}

export const connectToProfile = async (
  connectionId: string,
  set: SetWorkbench,
  get: GetWorkbench,
  { asIs = false, givenUp = new Map(), onFailure }: ConnectOptions = {},
): Promise<boolean> => {
  const profile = get().connections.find(({ id }) => id === connectionId)
  // A caller's onFailure takes the place of the toast.
  const fail = onFailure ?? ((error: string) => showFailure(error, profile, get))
  if (profile && asksUserFirst(profile, get, asIs)) return false

  /** A profile opened offline goes live with all that is open in it. */
  const goesLive = () => get().activeConnectionId === connectionId && get().connectionMode !== 'connected'
  // Going live closes nothing, so no question is needed. Both checks share givenUp.
  const mayLeave = async () =>
    goesLive() || (await mayLeaveWorkspace(`Opening ${profile?.name}`, set, get, givenUp))

  if (!(await mayLeave())) return false
  // The turn is taken only after the user has agreed to leave, so a refused attempt doesn't
  // displace one that is running.
  const isLatest = takeTurn()
  const showConnection = expectConnection(get)
  set({ connectingId: connectionId, catalogLoading: true })
  try {
    const reply = await workbench.connections.connect(connectionId)
    // A later attempt has taken over, and this reply must not touch the state or show an error.
    if (!isLatest()) return false
    if (!reply.ok) {
      fail(reply.error || 'Connection failed')
      return false
    }
    // Asked a second time because the user could go on working while the back end was connecting.
    if (!(await mayLeave()) || !isLatest()) return false

    const { catalog } = reply
    // Evaluated anew, since the active connection may have changed in the meantime. Going live
    // keeps the open tabs and grids and only swaps in the catalog.
    if (goesLive()) {
      set({ connectionMode: 'connected', connectingId: null, catalog, catalogLoading: false })
      if (get().activeView === 'home') get().setActiveView('explorer')
      void useInsightsStore.getState().retryFailedLoads(connectionId, catalog.dialect)
    } else {
      showConnection(() => resetWorkspace({ kind: 'live', connectionId, catalog }, set, get))
      void drawSalesCanvas(catalog, set, get)
    }
    // The three loads run side by side; only the ids of connections with open transactions are
    // needed below.
    const [open] = await Promise.all([
      readOpenTransactions(set),
      get().refreshConnections(),
      loadConnectionItems(connectionId, get),
    ])
    // The user may have moved on during the loads, and a success message would then name the wrong
    // connection.
    if (get().activeConnectionId !== connectionId) return false
    const notices = [...(catalog.notices ?? []), ...(open.includes(connectionId) ? [STILL_OPEN] : [])]
    showToast([`Connected to ${catalog.databaseName}`, ...notices].join('\n'), 'success')
    return true
  } catch (error) {
    if (isLatest()) fail(extractErrorMessage(error) || 'Connection error')
    return false
  } finally {
    // Clears the busy state on every way out, unless a newer attempt owns it or it was cleared
    // already.
    if (isLatest() && get().connectingId === connectionId) set({ connectingId: null, catalogLoading: false })
  }
}
