import { showToast } from '@/frontend/shell/toasts'
import type { GetWorkbench } from '@/frontend/state/workbench/actionGroup'

/** A connection opened from a project has no database behind it until the user signs in or finds the file. */
export const asksToGoLive = (
  connectionId: string,
  texts: { signIn: string; locateFile: string },
  get: GetWorkbench,
): boolean => {
  const { catalog, connectionMode, connections } = get()
  if (catalog || connectionMode === 'connected') return false
  const profile = connections.find(({ id }) => id === connectionId)
  if (profile && connectionMode === 'needs_auth') {
    get().openSignInConnectionModal(profile)
    showToast(texts.signIn)
  } else if (profile) {
    get().openEditConnectionModal(profile)
    showToast(texts.locateFile)
  }
  return true
}
