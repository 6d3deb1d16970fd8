/*
 * Composes the hint of an explorer item: the recency text comes first, then the uses that fit the
 * item's kind, joined by middle dots into one line.
 */
import type { ExplorerItem } from '@/frontend/state/items/explorerItem'
import { isWizardSavedQuery } from '@/shared/queries/isWizardSavedQuery'

const actions = 'Right-click for actions'

/** What the mouse can do with a row. */
const usesOf = (item: ExplorerItem): (string | false | undefined)[] => {
  switch (item.kind) {
    case 'worksheet':
      return [item.worksheet.name, item.worksheet.sourceLabel, 'Click to open', actions]
    case 'savedQuery':
      return isWizardSavedQuery(item.query)
        ? ['Double-click to open in Brackwell', 'Right-click for SQL Editor or actions']
        : ['Double-click to open in SQL Editor', 'Drag onto Vuzuveru', actions]
    case 'table':
    case 'view':
      return ['Double-click or press Enter to open', 'Drag icon onto Brackwell', actions]
    case 'procedure':
    case 'function':
    case 'trigger':
      return ['Double-click to inspect', actions]
    default:
      return ['Double-click to open', actions]
  }
}

/**
 * Filtering drops empty and missing parts before the join, so an empty recency or a worksheet
 * without a source label leaves no stray dot.
 */
export const getItemHint = (item: ExplorerItem, recency: string): string =>
  [recency, ...usesOf(item)].filter(Boolean).join(' · ')
