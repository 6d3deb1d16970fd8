/*
 * Lists what can be done with a saved insight. The entries hold the record as it was when the menu
 * was built, and hand it to actions that run on their own: with `void` nothing here waits for them
 * or catches a failure, so they must report it themselves.
 */
import { Copy, LayoutDashboard, Pencil, RefreshCw } from 'lucide-react'
import { startRename } from '@/frontend/explorer/explorerStore'
import { getInsightVisualIcon } from '@/frontend/insights/insightVisuals'
import { deleteInsight, duplicateInsight, refreshInsight } from '@/frontend/state/items/insightActions'
import { deleteEntry } from '@/frontend/state/items/mayDelete'
import { openItem } from '@/frontend/state/items/openItem'
import { startDashboard } from '@/frontend/state/workbench/tabs/newTab'
import type { MenuEntries } from '@/frontend/ui/overlay/menuEntry'
import type { InsightRecord } from '@/shared/insights/insightRecord'

export const insightMenu = (insight: InsightRecord): MenuEntries => [
  {
    icon: getInsightVisualIcon(insight.visualType),
    label: 'Open',
    onSelect: () => openItem({ kind: 'insight', insight }),
  },
  { icon: RefreshCw, label: 'Refresh Data', onSelect: () => void refreshInsight(insight) },
  insight.visualType !== 'dashboard' && {
    icon: LayoutDashboard,
    label: 'Add to New Dashboard',
    // A dashboard gets no such entry; its place in the list holds false. The new dashboard starts
    // with this one insight.
    onSelect: () => void startDashboard([insight]),
  },
  { icon: Copy, label: 'Duplicate', onSelect: () => void duplicateInsight(insight.id) },
  { icon: Pencil, label: 'Rename…', shortcut: 'F2', onSelect: () => startRename('insight', insight) },
  { kind: 'separator' },
  deleteEntry({ kind: 'insight', insight }, () => void deleteInsight(insight)),
]
