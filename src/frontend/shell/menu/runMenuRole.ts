import type { MenuRole } from '@/bridge/shell'
import { askShell } from '@/frontend/shell/link'
import { toast } from '@/frontend/ui/overlay/toast'
import { APP_BRANDING } from '@/shared/app/branding'
import { resetZoom, zoomIn, zoomOut } from './zoom'

/** In the field that had the focus before the menu opened; the menu has given it back by now. */
const edit = (command: string) => () => {
  document.execCommand(command)
}

/** Code editors and sheets edit in their own way, so they are asked first, as for a key press. */
const editUnlessAnswered = (command: string, inputType: string) => () => {
  const request = new InputEvent('beforeinput', { inputType, bubbles: true, cancelable: true })
  if (document.activeElement?.dispatchEvent(request)) document.execCommand(command)
}

/** Sent by hand: the browser sends no event when a field is empty. */
const selectAll = () => {
  document.activeElement?.dispatchEvent(new Event('selectall'))
  document.execCommand('selectAll')
}

const showAbout = () => {
  const { productName, version, description } = APP_BRANDING
  toast.info(`${productName} ${version}`, { detail: description })
}

/** As if it was typed. A text of thousands of lines would halt the window for long, but not as HTML. */
const insertText = (text: string) => {
  if (document.activeElement instanceof HTMLTextAreaElement) {
    document.execCommand('insertHTML', false, text.replaceAll('&', '&amp;').replaceAll('<', '&lt;'))
  } else {
    document.execCommand('insertText', false, text)
  }
}

const paste = async () => {
  const text = await navigator.clipboard.readText()
  const clipboardData = new DataTransfer()
  clipboardData.setData('text/plain', text)
  const request = new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true })
  if (document.activeElement?.dispatchEvent(request)) insertText(text)
}

/** What the page does by itself; the shell does the rest. */
const pageRoles: Partial<Record<MenuRole, () => void | Promise<void>>> = {
  about: showAbout,
  undo: editUnlessAnswered('undo', 'historyUndo'),
  redo: editUnlessAnswered('redo', 'historyRedo'),
  cut: edit('cut'),
  copy: edit('copy'),
  paste,
  pasteAndMatchStyle: paste,
  delete: editUnlessAnswered('delete', 'deleteContentForward'),
  selectAll,
  reload: () => location.reload(),
  forceReload: () => location.reload(),
  resetZoom,
  zoomIn,
  zoomOut,
}

export const runMenuRole = (role: MenuRole) =>
  (pageRoles[role] ?? (() => askShell('shell:runMenuRole', role)))()
