import { create } from 'zustand'
import type { MenuItemView, MenuView } from '@/bridge/shell'
import { askShell } from '@/frontend/shell/link'
import { isMac } from '@/frontend/ui/shortcut'
import { matchShortcut } from './matchShortcut'
import { runMenuRole } from './runMenuRole'

/** The program's menu, as the back end has built it. */
export const useAppMenu = create<readonly MenuView[]>(() => [])

export const loadAppMenu = async () => useAppMenu.setState(await askShell('shell:getMenu'), true)

export const runMenuItem = (item: Exclude<MenuItemView, { kind: 'separator' }>) =>
  item.kind === 'role' ? runMenuRole(item.role) : askShell('shell:runMenuCommand', item.id)

/** These keys the browser and the focused field handle by themselves. */
const NATIVE = new Set(['undo', 'redo', 'cut', 'copy', 'paste', 'selectAll', 'quit', 'toggleFullScreen'])

export const listenForMenuShortcuts = () =>
  window.addEventListener('keydown', (event) => {
    if (event.defaultPrevented) return
    const item = useAppMenu
      .getState()
      .flatMap(({ items }) => items)
      .find(
        (item) =>
          item.kind !== 'separator' &&
          item.shortcut !== undefined &&
          !(item.kind === 'role' && NATIVE.has(item.role)) &&
          matchShortcut(event, item.shortcut, isMac),
      )
    if (!item || item.kind === 'separator') return
    event.preventDefault()
    if (!event.repeat || item.kind === 'role') void runMenuItem(item)
  })
