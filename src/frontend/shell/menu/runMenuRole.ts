import type { MenuRole } from '@/bridge/shell'
import { askShell } from '@/frontend/shell/link'
import { focusEditTarget } from './editTarget'
import { resetZoom, zoomIn, zoomOut } from './zoom'

const edit = (command: string, text?: string) => () => {
  focusEditTarget()
  document.execCommand(command, false, text)
}

const paste = async () => {
  const text = await navigator.clipboard.readText()
  edit('insertText', text)()
}

/** What the page does by itself; the shell does the rest. */
const pageRoles: Partial<Record<MenuRole, () => void | Promise<void>>> = {
  undo: edit('undo'),
  redo: edit('redo'),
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
