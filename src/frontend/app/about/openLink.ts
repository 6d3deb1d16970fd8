import { showToast } from '@/frontend/shell/toasts'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'

/** In the system's browser or mail program. */
export const openLink = async (url: string): Promise<void> => {
  const outcome = await useWorkbenchStore.getState().openExternalUrl(url)
  if (!outcome.ok) showToast(`Could not open the link\n${outcome.error}`, 'error')
}
