import { showToast } from '@/frontend/shell/toasts'
import { copyText } from '@/frontend/ui/clipboard/copyText'

/** Tells the user whether the copy succeeded, and returns it. */
export const copyLabelled = async (text: string, label: string): Promise<boolean> => {
  const isCopied = await copyText(text)
  if (isCopied) showToast(`Copied ${label} to clipboard`, 'success')
  else showToast(`Failed to copy ${label}`, 'error')
  return isCopied
}
