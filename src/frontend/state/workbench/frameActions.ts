/*
 * Starts the workbench by loading what the back end knows, and passes view changes and toasts on
 * to their modules.
 */
import { clearToast, reportFailedList, showToast } from '@/frontend/shell/toasts'
import { workbench } from '@/frontend/shell/workbench'
import { forgetStrayQueries } from '@/frontend/state/recentQueries'
import type { ActionGroup } from './actionGroup'
import { tellOpenTransactions } from './connections/userSessions'
import { showView } from './showView'
import type { FrameActions } from './workbenchActions'

export const createFrameActions: ActionGroup<FrameActions> = (set, get) => ({
  bootstrap: async () => {
    // The platform's reply may wait for a locked keychain. If it fails, the guessed platform serves.
    void workbench.app.getInfo().then(
      ({ platform, secretEncryptionAvailable }) => set({ platform, secretEncryptionAvailable }),
      () => {},
    )
    // A failed list is reported and bootstrap goes on.
    await workbench.connections.list().then(
      (connections) => {
        set({ connections })
        forgetStrayQueries(connections)
      },
      reportFailedList('connections', undefined),
    )
    // Waits for the list, because the toast takes the names from it and would otherwise say
    // "another connection".
    await tellOpenTransactions(set, get)
  },

  setActiveView: (view) => showView(view, set, get),

  showToast,
  clearToast,
})
