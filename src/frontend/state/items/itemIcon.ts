/*
 * Chooses an item's icon. Insights, saved queries and local files are settled first because theirs
 * depends on the item's own data, and the remaining kinds are looked up in a fixed table.
 */
import { Bookmark, Code, Eye, FileSpreadsheet, GitBranch, SquareFunction, Table2, Zap } from 'lucide-react'
import { getEngineIcon } from '@/frontend/common/engineIcons'
import { getInsightVisualIcon } from '@/frontend/insights/insightVisuals'
import type { Icon } from '@/frontend/ui/icon'
import { isWizardSavedQuery } from '@/shared/queries/isWizardSavedQuery'
import type { ExplorerItem } from './explorerItem'

const icons = {
  worksheet: FileSpreadsheet,
  table: Table2,
  view: Eye,
  procedure: Code,
  function: SquareFunction,
  trigger: Zap,
}

export const getItemIcon = (item: ExplorerItem): Icon | undefined => {
  if (item.kind === 'insight') return getInsightVisualIcon(item.insight.visualType)
  if (item.kind === 'savedQuery') return isWizardSavedQuery(item.query) ? GitBranch : Bookmark
  if (item.kind === 'localFile') return getEngineIcon(item.fileConn.type)
  // The returns above narrow the kind to the keys of the table, so under strict type checking a
  // new kind without an icon is an error here.
  return icons[item.kind]
}
