import type { ReactNode } from 'react'
import type { Icon } from '@/frontend/ui/icon'

interface Row {
  label: string
  /** A second line that says more. */
  description?: string
  icon?: Icon
  /** As text, such as "CmdOrCtrl+S". Whoever owns the command listens for the keys. */
  shortcut?: string
  /** A word or two at the end, such as "Read-only". */
  tag?: string
  /** A text says why. */
  disabled?: boolean | string
}

export interface MenuAction extends Row {
  kind?: undefined
  /** Deletes or overwrites something. */
  danger?: boolean
  /** Asked in the open menu before it runs. */
  question?: ReactNode
  /** What the question's button says; when absent, the label. */
  confirm?: string
  onSelect: () => void
}

/** One of several choices. */
export interface MenuChoice extends Row {
  kind: 'radio'
  checked: boolean
  onSelect: () => void
}

interface Submenu extends Row {
  kind: 'menu'
  entries: MenuEntries
}

export type MenuRow = MenuAction | MenuChoice | Submenu

interface MenuHeading {
  kind: 'heading'
  label: string
  /** A line below it: what the choices do. */
  note?: string
}

/** Why some of the rows can't be chosen. */
interface MenuNotice {
  kind: 'notice'
  icon: Icon
  label: string
}

/** Short choices side by side under a caption. */
export interface MenuPills {
  kind: 'pills'
  label: string
  choices: readonly { label: string; tooltip: string; checked: boolean; onSelect: () => void }[]
}

type MenuEntry = MenuRow | MenuHeading | MenuNotice | MenuPills | { kind: 'separator' }

/** Entries may be left out in place: `canDrop && { label: 'Drop', … }`. */
export type MenuEntries = readonly (MenuEntry | false | undefined)[]

/** Drops the entries that were left out, and separators that then divide nothing, such as one below the heading. */
export const shownEntries = (entries: MenuEntries): MenuEntry[] => {
  const present = entries.filter((entry) => entry !== false && entry !== undefined)
  const divides = (at: number) =>
    present.slice(0, at).some(({ kind }) => kind !== 'separator' && kind !== 'heading') &&
    present[at + 1] !== undefined &&
    present[at + 1]?.kind !== 'separator'
  return present.filter(({ kind }, at) => kind !== 'separator' || divides(at))
}
