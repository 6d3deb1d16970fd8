import type { Icon } from '@/frontend/ui/icon'
import type { Tone } from '@/frontend/ui/tone'

export interface CommandPaletteItem {
  id: string
  category:
    | 'Tables & Views'
    | 'Programmability'
    | 'Saved Queries'
    | 'Saved Vuzuveru'
    | 'Saved Worksheets'
    | 'Connections'
    | 'Commands'
    | 'Sample Library'
  label: string
  subtitle: string
  /** More words to be found by, in lower case. */
  searchText?: string
  badge?: { label: string; tone: Tone }
  icon: Icon
  onSelect: () => void
}

const SHOWN_AT_FIRST = 14
const MAX_MATCHES = 16

/** The first that hold the text as one piece, in the order of the list. */
export const matchItems = (items: readonly CommandPaletteItem[], typed: string): CommandPaletteItem[] => {
  const query = typed.trim().toLowerCase()
  const matches = ({ label, subtitle, searchText = '', category }: CommandPaletteItem) =>
    query
      ? [label, subtitle, searchText, category].some((text) => text.toLowerCase().includes(query))
      : category !== 'Sample Library'
  const limit = query ? MAX_MATCHES : SHOWN_AT_FIRST
  const found: CommandPaletteItem[] = []
  for (const item of items) if (matches(item) && found.push(item) === limit) break
  return found
}
