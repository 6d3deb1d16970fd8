import {
  CalendarDays,
  ChartColumn,
  ChartPie,
  ChartScatter,
  Code,
  CodeXml,
  Database,
  Eye,
  FileSpreadsheet,
  GitBranch,
  GitFork,
  Globe,
  Hash,
  Layers,
  LayoutDashboard,
  LayoutGrid,
  MapPin,
  Sheet,
  Table2,
  Target,
  TrendingUp,
} from 'lucide-react'
import type { WorkspaceTab } from '@/frontend/state/workbench/tabs/workspaceTab'
import type { Icon } from '@/frontend/ui/icon'
import { tinted } from '@/frontend/ui/tinted'
import type { VisualType } from '@/shared/insights/visualType'

const column = tinted(ChartColumn, 'text-mint-fg')
const line = tinted(TrendingUp, 'text-mint-fg')
const pie = tinted(ChartPie, 'text-mint-fg')

const visualIcons: Record<VisualType, Icon> = {
  dashboard: tinted(LayoutDashboard, 'text-warm'),
  pivot_grid: tinted(Sheet, 'text-mint-fg'),
  decomp: tinted(GitFork, 'text-warm'),
  calendar: tinted(CalendarDays, 'text-mint-fg'),
  scorecard: tinted(Target, 'text-accent'),
  geo_region: tinted(Globe, 'text-warm'),
  geo_points: tinted(MapPin, 'text-warm'),
  kpi: tinted(Hash, 'text-mint-fg'),
  line,
  area: line,
  pie,
  donut: pie,
  scatter: tinted(ChartScatter, 'text-mint-fg'),
  bar: column,
  horizontal_bar: column,
  stacked_bar: column,
}

const tableIcons = { schema: tinted(Eye, 'text-secondary'), data: tinted(Table2, 'text-sky-fg') }

const kindIcons: Record<Exclude<WorkspaceTab['kind'], 'table' | 'insight'>, Icon> = {
  overview: tinted(Database, 'text-accent'),
  routine: tinted(Code, 'text-secondary'),
  sql: tinted(CodeXml, 'text-accent'),
  wizard: tinted(GitBranch, 'text-warm'),
  worksheet: tinted(FileSpreadsheet, 'text-mint-fg'),
  library: tinted(LayoutGrid, 'text-warm'),
  federation: tinted(Layers, 'text-accent'),
}

export const tabIcon = (tab: WorkspaceTab): Icon => {
  if (tab.kind === 'table') return tableIcons[tab.tableSubView]
  if (tab.kind === 'insight') return visualIcons[tab.visualHint]
  return kindIcons[tab.kind]
}
