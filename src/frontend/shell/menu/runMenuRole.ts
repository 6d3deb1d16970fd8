import type { MenuRole } from '@/bridge/shell'
import { askShell } from '@/frontend/shell/link'
import { toast } from '@/frontend/ui/overlay/toast'
import { APP_BRANDING } from '@/shared/app/branding'
import { resetZoom, zoomIn, zoomOut } from './zoom'

/** In the field that had the focus before the menu opened; the menu has given it back by now. */
const edit = (command: string) => () => {
  document.execCommand(command)
}

/** A code editor keeps a history of its own: it is asked first, as the browser asks it for a key press. */
const stepThroughHistory = (command: 'undo' | 'redo', inputType: 'historyUndo' | 'historyRedo') => () => {
  const request = new InputEvent('beforeinput', { inputType, bubbles: true, cancelable: true })
  if (document.activeElement?.dispatchEvent(request)) document.execCommand(command)
}

const showAbout = () => {
  const { productName, version, description } = APP_BRANDING
  toast.info(`${productName} ${version}`, { detail: description })
}

const paste = async () => {
  document.execCommand('insertText', false, await navigator.clipboard.readText())
}

/** What the page does by itself; the shell does the rest. */
const pageRoles: Partial<Record<MenuRole, () => void | Promise<void>>> = {
  about: showAbout,
  undo: stepThroughHistory('undo', 'historyUndo'),
  redo: stepThroughHistory('redo', 'historyRedo'),
  cut: edit('cut'),
  copy: edit('copy'),
  paste,
  pasteAndMatchStyle: paste,
  delete: edit('delete'),
  selectAll: edit('selectAll'),
  reload: () => location.reload(),
  forceReload: () => location.reload(),
  resetZoom,
  zoomIn,
  zoomOut,
}

export const runMenuRole = (role: MenuRole) =>
  (pageRoles[role] ?? (() => askShell('shell:runMenuRole', role)))()
