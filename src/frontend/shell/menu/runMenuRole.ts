import type { MenuRole } from '@/bridge/shell'
import { isEditableTarget } from '@/frontend/shell/isEditableTarget'
import { askShell } from '@/frontend/shell/link'
import { pressUndo } from '@/frontend/shell/toasts'
import { toast } from '@/frontend/ui/overlay/toast'
import { APP_BRANDING } from '@/shared/app/branding'
import { resetZoom, zoomIn, zoomOut } from './zoom'

/** In the field that had the focus before the menu opened; the menu has given it back by now. */
const edit = (command: string) => () => {
  document.execCommand(command)
}

/** Code editors and sheets edit in their own way, so they are asked first, as for a key press. */
const unlessAnswered = (inputType: string, act: () => void) => () => {
  const request = new InputEvent('beforeinput', { inputType, bubbles: true, cancelable: true })
  if (document.activeElement?.dispatchEvent(request)) act()
}

/** The page has one history for all its fields, so a step in another one than this is taken back. */
const stepThroughHistory = (command: 'undo' | 'redo') => {
  const field = document.activeElement
  let isElsewhere = false
  const onInput = (event: Event) => {
    if (event.target === field) return
    isElsewhere = true
    event.stopImmediatePropagation()
  }
  window.addEventListener('input', onInput, true)
  document.execCommand(command)
  if (isElsewhere) {
    document.execCommand(command === 'undo' ? 'redo' : 'undo')
    if (field instanceof HTMLElement) field.focus()
  }
  window.removeEventListener('input', onInput, true)
}

const undo = () => {
  if (isEditableTarget(document.activeElement) || !pressUndo()) stepThroughHistory('undo')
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
  undo: unlessAnswered('historyUndo', undo),
  redo: unlessAnswered('historyRedo', () => stepThroughHistory('redo')),
  cut: edit('cut'),
  copy: edit('copy'),
  paste,
  pasteAndMatchStyle: paste,
  delete: unlessAnswered('deleteContentForward', edit('delete')),
  selectAll,
  reload: () => location.reload(),
  forceReload: () => location.reload(),
  resetZoom,
  zoomIn,
  zoomOut,
}

export const runMenuRole = (role: MenuRole) =>
  (pageRoles[role] ?? (() => askShell('shell:runMenuRole', role)))()
