/*
 * Copies a text to the clipboard and tells the outcome in a toast, with the label standing for the
 * copied text.
 */
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { copyText } from '@/frontend/ui/clipboard/copyText'

export const copyLabelled = async (text: string, label: string): Promise<void> => {
  const { showToast } = useWorkbenchStore.getState()
  if (await copyText(text)) showToast(`Copied ${label} to clipboard`, 'success')
  else showToast(`Failed to copy ${label}`, 'error')
}
