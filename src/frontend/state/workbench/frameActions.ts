import { workbench } from '@/frontend/shell/workbench'
import { toast } from '@/frontend/ui/overlay/toast'
import { extractErrorMessage } from '@/shared/errorMessage'
import type { ActionGroup } from './actionGroup'
import { showView } from './showView'
import type { FrameActions } from './workbenchActions'

export const createFrameActions: ActionGroup<FrameActions> = (set, get) => {
  let shownToast = 0

  return {
    bootstrap: async () => {
      try {
        const [{ platform }, connections] = await Promise.all([
          workbench.app.getInfo(),
          workbench.connections.list(),
        ])
        set({ platform, connections })
      } catch {
        // The guessed platform serves, and the next reload of the connections reports what is wrong.
      }
    },

    setActiveView: (view) => showView(view, set, get),

    openExternalUrl: async (url) => {
      try {
        return await workbench.app.openExternal(url)
      } catch (error) {
        return { ok: false, error: extractErrorMessage(error) }
      }
    },

    showToast: (message, tone = 'info', action) => {
      get().clearToast()
      shownToast = toast[tone](message, {
        duration: action ? 6500 : 3600,
        ...(action && { action: { label: action.label, run: action.onClick } }),
      })
    },
    clearToast: () => toast.close(shownToast),
  }
}
