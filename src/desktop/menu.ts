import type { MenuItemView, MenuView } from '@/bridge/shell'

/** `shortcut` reads like "CmdOrCtrl+Shift+S". */
export type MenuItem =
  | Exclude<MenuItemView, { kind: 'command' }>
  | { kind: 'command'; label: string; shortcut?: string; run: () => void }

export interface Menu {
  label: string
  items: MenuItem[]
}

export interface PublishedMenu {
  view: MenuView[]
  commands: Map<string, () => void>
}

/** The menu without its functions, for the page to draw, and the functions by the ids that the page sends back. */
export const publishMenu = (menus: Menu[]): PublishedMenu => {
  const commands = new Map<string, () => void>()
  const view = menus.map(({ label, items }) => ({
    label,
    items: items.map((item): MenuItemView => {
      if (item.kind !== 'command') return item
      const { run, ...shown } = item
      const id = `${label}/${item.label}`
      commands.set(id, run)
      return { ...shown, id }
    }),
  }))
  return { view, commands }
}
