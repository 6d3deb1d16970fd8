/*
 * Picks the tinted icon for a workspace tab. Most kinds have one fixed icon, while a table's
 * depends on its sub-view and an insight's on its visual hint.
 */
import {
  Code,
  CodeXml,
  Database,
  Eye,
  FileSpreadsheet,
  GitBranch,
  Layers,
  LayoutGrid,
  Table2,
} from 'lucide-react'
import { getInsightTabIcon } from '@/frontend/insights/insightVisuals'
import type { WorkspaceTab } from '@/frontend/state/workbench/tabs/workspaceTab'
import type { Icon } from '@/frontend/ui/icon'
import { tinted } from '@/frontend/ui/tinted'

const tableIcons = { schema: tinted(Eye, 'text-secondary'), data: tinted(Table2, 'text-sky-fg') }

/**
 * Being a full record, it makes the type checker ask for an icon when a new kind is added.
 */
const kindIcons: Record<Exclude<WorkspaceTab['kind'], 'table' | 'insight'>, Icon> = {
  overview: tinted(Database, 'text-accent'),
  routine: tinted(Code, 'text-secondary'),
  sql: tinted(CodeXml, 'text-accent'),
  wizard: tinted(GitBranch, 'text-warm'),
  worksheet: tinted(FileSpreadsheet, 'text-mint-fg'),
  library: tinted(LayoutGrid, 'text-warm'),
  federation: tinted(Layers, 'text-accent'),
}

export const getTabIconAndColor = (tab: WorkspaceTab): Icon => {
  // These two checks narrow `kind` to the keys `kindIcons` has.
  if (tab.kind === 'table') return tableIcons[tab.tableSubView]
  if (tab.kind === 'insight') return getInsightTabIcon(tab.visualHint)
  return kindIcons[tab.kind]
}
