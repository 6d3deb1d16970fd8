import { create } from 'zustand'
import type { MenuItemView, MenuRole, MenuView } from '@/bridge/shell'
import { askShell } from '@/frontend/shell/link'
import { isModalOpen } from '@/frontend/ui/overlay/layers'
import { isMac } from '@/frontend/ui/shortcut'
import { matchShortcut } from './matchShortcut'
import { runMenuRole } from './runMenuRole'

type RunnableItem = Exclude<MenuItemView, { kind: 'separator' }>

/** The program's menu, as the back end has built it. */
export const useAppMenu = create<readonly MenuView[]>(() => [])

export const loadAppMenu = async () => useAppMenu.setState(await askShell('shell:getMenu'), true)

let lastCommand: Promise<unknown> = Promise.resolve()

/** Waits until the back end has run the last menu command, and so has asked for whatever it opens. */
export const awaitMenuCommand = (): Promise<unknown> => lastCommand.catch(() => {})

export const runMenuItem = (item: RunnableItem) => {
  if (item.kind === 'role') return runMenuRole(item.role)
  lastCommand = askShell('shell:runMenuCommand', item.id)
  return lastCommand
}

/** The browser and the focused field answer the keys of all other roles by themselves. */
const ROLES_WITH_OWN_KEYS: MenuRole[] = ['resetZoom', 'zoomIn', 'zoomOut', 'quit']

const listensForKeys = (item: MenuItemView): item is RunnableItem =>
  item.kind === 'command' || (item.kind === 'role' && ROLES_WITH_OWN_KEYS.includes(item.role))

/** In the capture phase: the keys must not reach the browser, whatever has the focus. */
export const listenForMenuShortcuts = () =>
  window.addEventListener(
    'keydown',
    (event) => {
      const item = useAppMenu
        .getState()
        .flatMap(({ items }) => items)
        .filter(listensForKeys)
        .find(({ shortcut }) => shortcut && matchShortcut(event, shortcut, isMac))
      if (!item) return
      // The browser may have a zoom of its own, which the same key resets.
      if (item.kind === 'command' || item.role !== 'resetZoom') event.preventDefault()
      if (item.kind === 'role' || !(event.repeat || isModalOpen())) void runMenuItem(item)
    },
    { capture: true },
  )
