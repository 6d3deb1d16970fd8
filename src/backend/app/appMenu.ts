/*
 * Builds the application's menu bar as plain data. An item is a separator, a role, which names a
 * standard action and has no code here, or a command, whose `run` sends an action to the page.
 * Platform and build type decide which items appear.
 */
import { IPC_CHANNELS } from '@/bridge/channels'
import type { MenuAction } from '@/bridge/events'
import type { AppWindow } from '@/desktop/desktop'
import type { Menu, MenuItem } from '@/desktop/menu'
import { APP_BRANDING } from '@/shared/app/branding'

const separator: MenuItem = { kind: 'separator' }
const { productName } = APP_BRANDING

const sendMenuAction = (action: MenuAction, getTargetWindow: () => AppWindow | null): void => {
  const target = getTargetWindow()
  // Covers both a missing window and one that has been closed but is still referenced. The action
  // is dropped, not kept for a later window.
  if (!target?.isOpen) return
  target.focus()
  target.send(IPC_CHANNELS.PROJECT_MENU_ACTION, action)
}

export const buildAppMenu = (
  getTargetWindow: () => AppWindow | null,
  { isMac, isDevelopment }: { isMac: boolean; isDevelopment: boolean },
): Menu[] => {
  const command = (label: string, shortcut: string, action: MenuAction): MenuItem => ({
    kind: 'command',
    label,
    shortcut,
    // Hands on the function, not a window, so the window is looked up when the command runs and
    // the menu keeps working after one closes and another opens.
    run: () => sendMenuAction(action, getTargetWindow),
  })

  // Used on macOS alone. Elsewhere Quit appears as Exit at the end of File, and there is no About
  // item.
  const product: Menu = {
    label: productName,
    items: [
      { kind: 'role', role: 'about', label: `About ${productName}` },
      separator,
      { kind: 'role', role: 'quit', label: `Quit ${productName}`, shortcut: 'Cmd+Q' },
    ],
  }
  const file: Menu = {
    label: 'File',
    items: [
      command('New Connection…', 'CmdOrCtrl+N', 'new_connection'),
      separator,
      command('Open Project…', 'CmdOrCtrl+O', 'open'),
      command('Save Project As…', 'CmdOrCtrl+Shift+S', 'save_as'),
      ...(isMac ? [] : [separator, { kind: 'role', role: 'quit', label: 'Exit' } as const]),
    ],
  }
  // Redo follows each platform's habit, and Paste and Match Style exists on macOS only. The `as
  // const` keeps `kind` and `role` as literal types, which `MenuItem` needs.
  const edit: Menu = {
    label: 'Edit',
    items: [
      { kind: 'role', role: 'undo', label: 'Undo', shortcut: 'CmdOrCtrl+Z' },
      { kind: 'role', role: 'redo', label: 'Redo', shortcut: isMac ? 'Cmd+Shift+Z' : 'Ctrl+Y' },
      separator,
      { kind: 'role', role: 'cut', label: 'Cut', shortcut: 'CmdOrCtrl+X' },
      { kind: 'role', role: 'copy', label: 'Copy', shortcut: 'CmdOrCtrl+C' },
      { kind: 'role', role: 'paste', label: 'Paste', shortcut: 'CmdOrCtrl+V' },
      ...(isMac
        ? [{ kind: 'role', role: 'pasteAndMatchStyle', label: 'Paste and Match Style' } as const]
        : []),
      { kind: 'role', role: 'delete', label: 'Delete' },
      ...(isMac ? [] : [separator]),
      { kind: 'role', role: 'selectAll', label: 'Select All', shortcut: 'CmdOrCtrl+A' },
    ],
  }
  // A development build puts the reload and inspection items first; otherwise the menu begins with
  // Actual Size. In `CmdOrCtrl++` the first plus joins and the second is the key.
  const view: Menu = {
    label: 'View',
    items: [
      ...(isDevelopment
        ? ([
            { kind: 'role', role: 'reload', label: 'Reload' },
            { kind: 'role', role: 'forceReload', label: 'Force Reload' },
            { kind: 'role', role: 'toggleDevTools', label: 'Toggle Developer Tools' },
            separator,
          ] satisfies MenuItem[])
        : []),
      { kind: 'role', role: 'resetZoom', label: 'Actual Size', shortcut: 'CmdOrCtrl+0' },
      { kind: 'role', role: 'zoomIn', label: 'Zoom In', shortcut: 'CmdOrCtrl++' },
      { kind: 'role', role: 'zoomOut', label: 'Zoom Out', shortcut: 'CmdOrCtrl+-' },
      separator,
      {
        kind: 'role',
        role: 'toggleFullScreen',
        label: 'Toggle Full Screen',
        shortcut: isMac ? 'Ctrl+Cmd+F' : 'F11',
      },
    ],
  }
  const window: Menu = { label: 'Window', items: [{ kind: 'role', role: 'minimize', label: 'Minimize' }] }

  // The product menu has to come first, since macOS treats the first menu as the application's
  // own.
  return [...(isMac ? [product] : []), file, edit, view, window]
}
