/*
 * Puts together the context menu of one item: star, move to a group, then the entries of its kind.
 * The builders read the stores directly, not through hooks, so a menu that is already built does
 * not follow a change of role or star.
 */
import type { ExplorerItem } from '@/frontend/state/items/explorerItem'
import { favoriteEntry } from '@/frontend/state/items/favoriteActions'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { MenuEntries } from '@/frontend/ui/overlay/menuEntry'
import { buildMoveToGroupEntries } from './groupEntries'
import { insightMenu } from './insightMenu'
import { localFileMenu } from './localFileMenu'
import { routineMenu } from './routineMenu'
import { savedQueryMenu } from './savedQueryMenu'
import { tableMenu } from './tableMenu'
import { worksheetMenu } from './worksheetMenu'

const ownEntries = (item: ExplorerItem): MenuEntries => {
  switch (item.kind) {
    case 'insight':
      return insightMenu(item.insight)
    case 'worksheet':
      return worksheetMenu(item.worksheet)
    case 'savedQuery':
      return savedQueryMenu(item.query)
    case 'table':
      return tableMenu(item.table)
    case 'view':
      // A view is handed over as a table as well; tableMenu tells them apart by the record's own
      // kind.
      return tableMenu(item.view)
    case 'localFile':
      return localFileMenu(item.fileConn)
    default:
      // The kinds left here carry a `routine`. A new kind without one fails to compile on this
      // line.
      return routineMenu(item.routine)
  }
}

/** Everything that can be done with an item, as things stand now. */
export const itemMenu = (item: ExplorerItem): MenuEntries => [
  useWorkbenchStore.getState().activeConnectionId !== null && favoriteEntry(item),
  { kind: 'separator' },
  ...buildMoveToGroupEntries(item),
  ...ownEntries(item),
]
