import { startRename } from '@/frontend/explorer/explorerStore'
import type { ExplorerItem } from '@/frontend/state/items/explorerItem'

/** Asks for the new name of a saved item; the names of all others belong to their source. */
export const renameItem = (item: ExplorerItem): void => {
  if (item.kind === 'insight') startRename(item.kind, item.insight)
  if (item.kind === 'worksheet') startRename(item.kind, item.worksheet)
  if (item.kind === 'savedQuery') startRename(item.kind, item.query)
}
