import { workbench } from '@/frontend/shell/workbench'
import { toast } from '@/frontend/ui/overlay/toast'
import { extractErrorMessage } from '@/shared/errorMessage'
import type { ActionGroup } from './actionGroup'
import { showView } from './showView'
import type { FrameActions } from './workbenchActions'

/** A character more takes so many ms more to read. */
const READING_PACE = 50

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
      // The first line says what happened; servers and advice go on below it.
      const [text = '', ...detail] = message.split('\n')
      shownToast = toast[tone](text, {
        detail: detail.join('\n'),
        duration: Math.max(action ? 6500 : 3600, message.length * READING_PACE),
        ...(action && { action: { label: action.label, run: action.onClick } }),
      })
    },
    clearToast: () => toast.close(shownToast),
  }
}
