/*
 * Builds the palette's commands, those entries that act on the app and not on one stored object.
 * Each group function gets the same context and answers its commands, with false or undefined
 * where one doesn't apply. listCommandItems runs the groups in order, drops those gaps and gives
 * the rest their category and id prefix. The context decides what is listed and how it is worded,
 * while most actions fetch the stores anew when they are chosen.
 */
import {
  ChartColumn,
  ChartPie,
  Code,
  Database,
  FileSpreadsheet,
  FolderOpen,
  GitBranch,
  House,
  Layers,
  LayoutDashboard,
  LayoutGrid,
  MonitorPlay,
  Moon,
  Package,
  Paintbrush,
  Palette,
  Pencil,
  Plus,
  Presentation,
  Shield,
  SlidersHorizontal,
  Sparkles,
  Table2,
  TableProperties,
  Terminal,
  Unplug,
} from 'lucide-react'
import { useBrandKitStore } from '@/frontend/appearance/brandKitStore'
import { PALETTE_COUNT } from '@/frontend/appearance/palettes'
import { useThemeStore } from '@/frontend/appearance/themeStore'
import { showSandboxView } from '@/frontend/federation/savedSandboxes'
import { findActiveGrid } from '@/frontend/grids/findActiveGrid'
import { LIBRARY_CATEGORY_ICONS } from '@/frontend/library/categoryIcons'
import { useOnboardingStore } from '@/frontend/onboarding/onboardingStore'
import { changeRole } from '@/frontend/roles/changeRole'
import { useRoleStore } from '@/frontend/roles/roleStore'
import { findActiveProfile } from '@/frontend/state/workbench/connections/findActiveProfile'
import { openNewInsight, startDashboard } from '@/frontend/state/workbench/tabs/newTab'
import type { WorkbenchState } from '@/frontend/state/workbench/workbenchState'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { shortcutText } from '@/frontend/ui/shortcut'
import { exitWallboardKiosk, toggleWallboard } from '@/frontend/wallboard/wallboardRun'
import { formatCount } from '@/shared/counts'
import { getLibraryCategoryLabel } from '@/shared/library/libraryCategoryMeta'
import type { RoleCapabilities } from '@/shared/roles/roleCapabilities'
import { ROLE_LIST } from '@/shared/roles/rolePresets'
import { getVisibleLibraryCategories } from '@/shared/roles/roleVisibility'
import type { WorkspaceRole } from '@/shared/roles/workspaceRole'
import type { CommandPaletteItem } from './paletteItem'

/** May be left out in place: `showSqlEditor && { … }`. */
type Command = Omit<CommandPaletteItem, 'category'> | false | undefined

/**
 * What the groups may depend on. The caller passes it in, so that a change in it leads to a new
 * list; a group that read a store directly while listing would not be refreshed by that store's
 * changes.
 */
interface CommandContext {
  state: WorkbenchState
  role: WorkspaceRole
  capabilities: RoleCapabilities
  kioskActive: boolean
}

/**
 * Called inside the actions, not while listing, so that a chosen command works with the store as
 * it is then.
 */
const { getState: get } = useWorkbenchStore

/**
 * Names and icons for the role commands, looked up by the ids in ROLE_LIST. A new role needs an
 * entry here, or reading its name fails.
 */
const ROLES = {
  dba: { name: 'Database Admin (DBA)', icon: Shield },
  developer: { name: 'Developer', icon: Terminal },
  analyst: { name: 'Business Analyst', icon: ChartPie },
}

/**
 * The role in use stays in the list and is marked by "Active ·" before its description. The
 * settings command follows the presets, whatever the role.
 */
const roleCommands = ({ role }: CommandContext): Command[] => [
  ...ROLE_LIST.map(({ id, description }) => ({
    id: `role-${id}`,
    label: `Switch Role: ${ROLES[id].name}`,
    subtitle: id === role ? `Active · ${description}` : description,
    icon: ROLES[id].icon,
    onSelect: () => changeRole(id),
  })),
  {
    id: 'role-settings',
    label: 'Open Workspace Role Settings…',
    subtitle: 'Switch role presets or customize visible workspace tools',
    icon: SlidersHorizontal,
    // The wallboard kiosk is left first and the popover opened after it, the same order as in the
    // theme picker's command.
    onSelect: () => {
      exitWallboardKiosk()
      useRoleStore.getState().setRolePopoverOpen(true)
    },
  },
]

/**
 * Commands about the connection in use. Without an active profile there is nothing to edit, close
 * or browse, so the whole group is empty.
 */
const connectionCommands = ({ state, capabilities }: CommandContext): Command[] => {
  const profile = findActiveProfile(state)
  if (!profile) return []
  return [
    ...getVisibleLibraryCategories(capabilities).map((category) => {
      // The label is used twice, as it stands in the title and in lower case within the sentences.
      // A category named "Views" would give "Open Views Library" and "Browse, search, and organize
      // views…".
      const label = getLibraryCategoryLabel(category)
      return {
        id: `lib-${category}`,
        label: `Open ${label} Library`,
        subtitle: `Browse, search, and organize ${label.toLowerCase()} with Smart & Custom groups`,
        searchText: `library browse all ${label.toLowerCase()} groups`,
        icon: category === 'favorites' ? LayoutGrid : LIBRARY_CATEGORY_ICONS[category],
        onSelect: () => get().openLibraryTab(category),
      }
    }),
    {
      id: 'edit-active-conn',
      label: `Edit Connection: ${profile.name}…`,
      subtitle: 'Update host, credentials, TLS, or environment settings',
      icon: Pencil,
      // Hands over the profile found while listing, the same one whose name the label shows. The
      // list is built anew when the workbench state changes, which keeps the two together.
      onSelect: () => get().openEditConnectionModal(profile),
    },
    {
      id: 'all-connections',
      label: 'All Connections (Home)',
      subtitle: 'Browse and switch between saved connections',
      icon: House,
      onSelect: () => get().setActiveView('home'),
    },
    {
      id: 'close-active-conn',
      label: `Close Connection: ${profile.name}`,
      subtitle: 'Disconnect and return to Home',
      icon: Unplug,
      // The action's result is dropped by void: nothing here waits for the disconnecting to
      // finish.
      onSelect: () => void get().disconnectActive(),
    },
  ]
}

/**
 * Ways to bring in data, projects and brands. It takes no context, so these commands are listed
 * for every role, with or without a connection.
 */
const sourceCommands = (): Command[] => [
  {
    id: 'open-project',
    label: 'Open Project…',
    subtitle: `Import a portable .omproj workspace file (${shortcutText('CmdOrCtrl+O')})`,
    icon: FolderOpen,
    // Called without a path. The same action gets one in listenToBackEnd.ts when the system names
    // a project file.
    onSelect: () => get().openOpenProjectModal(),
  },
  {
    id: 'save-project-as',
    label: 'Save Project As…',
    subtitle: `Export connections, queries, insights & worksheets to .omproj (${shortcutText('CmdOrCtrl+Shift+S')})`,
    icon: Package,
    onSelect: () => get().openSaveProjectModal(),
  },
  {
    id: 'new-conn',
    label: 'New Database Connection…',
    subtitle: 'Connect SQL Server, PostgreSQL, MySQL, Oracle, SQLite, Excel, CSV, Access',
    icon: Plus,
    onSelect: () => get().openConnectModal(),
  },
  {
    id: 'federation-sandbox',
    label: 'Open Cross-Source Federation Sandbox',
    subtitle: 'Join tables & saved queries across multiple connections locally with DuckDB',
    searchText: 'federation cross-source join duckdb sandbox merge sources',
    icon: Layers,
    onSelect: showSandboxView,
  },
  {
    id: 'brand-kit-studio',
    label: 'Open Brand Kit Studio…',
    subtitle: 'Customize client brand logos, color palettes, and white-label export stamps',
    searchText: 'brand kit studio logo white-label theme palette',
    icon: Paintbrush,
    onSelect: () => useBrandKitStore.getState().openStudioModal(),
  },
  {
    id: 'sample-library',
    label: 'Browse Sample Library…',
    subtitle: 'Explore 15 industry datasets + ZozorUD with queries, insights & dashboards',
    icon: Sparkles,
    onSelect: () => get().openSampleLibrary(),
  },
  {
    id: 'sample',
    label: 'Open Sample Workspace (ZozorUD)',
    subtitle: 'Explore 4 relational tables & visual query join',
    icon: Database,
    onSelect: () => void get().openSampleZozorUd(),
  },
]

/**
 * The explorer is listed for everyone and only its subtitle follows the capabilities. The other
 * entries stand behind their flag, and a flag that is off leaves false in the array, which
 * listCommandItems removes.
 */
const viewCommands = ({ capabilities }: CommandContext): Command[] => [
  {
    id: 'explorer',
    label: 'Switch to Database Explorer',
    subtitle: capabilities.showTechnicalSchemaHealth
      ? 'Inspect tables, columns, indexes, and DDL'
      : 'Browse tables, views, and saved queries',
    icon: Table2,
    onSelect: () => get().setActiveView('explorer'),
  },
  capabilities.showBrackwell && {
    id: 'wizard',
    label: 'Switch to Visual Brackwell',
    subtitle: 'visual join canvas & QBE grid',
    icon: GitBranch,
    onSelect: () => get().setActiveView('wizard'),
  },
  capabilities.showSqlEditor && {
    id: 'sql',
    label: 'New SQL Query Tab',
    subtitle: 'Open CodeMirror SQL editor',
    icon: Code,
    // Unlike its neighbours this makes a new tab instead of switching the view, so choosing it
    // twice asks for two tabs.
    onSelect: () => get().createSqlTab(),
  },
  capabilities.showInsights && {
    id: 'insights',
    label: 'Switch to Vuzuveru',
    subtitle: 'Interactive charts, pivot summaries, and offline maps',
    icon: ChartColumn,
    onSelect: () => get().setActiveView('insights'),
  },
]

/**
 * Needs both the capability and an active connection; if either is missing, the group is empty.
 */
const insightCommands = ({ state, capabilities }: CommandContext): Command[] => {
  if (!capabilities.showInsights || !state.activeConnectionId) return []
  return [
    {
      id: 'new-insight',
      label: 'New Insight…',
      subtitle: 'Create a new chart, KPI card, pivot grid, or map',
      icon: ChartColumn,
      // The argument is the kind of visual the new insight begins with; the pivot command below
      // differs only in passing another one.
      onSelect: () => openNewInsight('bar'),
    },
    {
      id: 'new-pivot',
      label: 'New Pivot View…',
      subtitle: 'Summarize rows and columns with subtotals and inline data bars',
      icon: TableProperties,
      onSelect: () => openNewInsight('pivot_grid'),
    },
    {
      id: 'new-dashboard',
      label: 'New Dashboard…',
      subtitle: 'Combine saved insights into a multi-tile board with cross-filtering',
      icon: LayoutDashboard,
      onSelect: () => void startDashboard(),
    },
  ]
}

/**
 * The words before "rows" in the transfer command, by the kind of grid. A table grid of 12 rows
 * reads "Transfer 12 loaded rows into a sandbox Worksheet", and one of kind sql "Transfer 12 SQL
 * result rows…". Each kind that findActiveGrid can answer needs a word here.
 */
const ROW_WORDS = { table: 'loaded', sql: 'SQL result', brackwell: 'Brackwell' }

/**
 * Like the insights, worksheets need their capability and an active connection. The blank
 * worksheet needs no more than that.
 */
const worksheetCommands = ({ state, capabilities }: CommandContext): Command[] => {
  if (!capabilities.showWorksheets || !state.activeConnectionId) return []
  // There may be no grid in front. The transfer command is then a gap in the array, and the label
  // and row count are never read.
  const grid = findActiveGrid(state)
  return [
    grid && {
      id: 'active-grid-worksheet',
      label: `Open Active Grid in Worksheet (${grid.sourceName})`,
      subtitle: `Transfer ${formatCount(grid.rowCount)} ${ROW_WORDS[grid.kind]} rows into a sandbox Worksheet`,
      icon: FileSpreadsheet,
      onSelect: grid.openInWorksheet,
    },
    {
      id: 'new-worksheet',
      label: 'New Blank Worksheet',
      subtitle: 'Open an in-app spreadsheet sandbox with formulas and export',
      icon: FileSpreadsheet,
      onSelect: () => get().openBlankWorksheet(),
    },
  ]
}

/** The checklist shows only over a connection's workspace, and not while the user presents. */
const showQuickstart = () => {
  // Connection and view are read once, before the kiosk and present mode are left, so the choice
  // at the end rests on what they were when the command was chosen.
  const { activeConnectionId, activeView, setActiveView, setPresentMode, openSampleZozorUd } = get()
  exitWallboardKiosk()
  setPresentMode(false)
  useOnboardingStore.getState().reopenChecklist()
  // With no connection the sample is opened to give the checklist a workspace. With one, only the
  // home view is exchanged for the explorer: a user in "sql" stays there, as the checklist can
  // show over it.
  if (!activeConnectionId) void openSampleZozorUd()
  else if (activeView === 'home') setActiveView('explorer')
}

/**
 * Commands for the window itself. Present mode and the kiosk keep one entry each, whose label
 * turns with the state, so the same entry enters and leaves. The kiosk's entry needs the insights
 * capability and an active connection. kioskActive comes through the context because it lives in
 * the wallboard's store, not in the workbench state.
 */
const frameCommands = ({ state, capabilities, kioskActive }: CommandContext): Command[] => [
  capabilities.showAiAssistant && {
    id: 'ai',
    label: 'Toggle AI Query Assistant',
    subtitle: 'Schema-only local Ollama or BYOK assistant',
    icon: Sparkles,
    onSelect: () => get().toggleAiDrawer(),
  },
  {
    id: 'quickstart-guide',
    label: 'Quickstart Guide',
    subtitle: 'Open interactive 4-step tour (ZozorUD, Worksheets, Visual Joins & Private AI)',
    searchText: 'help documentation manual keyboard shortcuts support',
    icon: Sparkles,
    onSelect: showQuickstart,
  },
  {
    id: 'present-mode',
    label: state.presentMode ? 'Exit Present Mode' : 'Toggle Present Mode',
    subtitle: `Collapse all panes for full-screen presentation focus (${shortcutText('CmdOrCtrl+Shift+P')})`,
    searchText: 'present mode fullscreen presentation slides focus hide panes',
    icon: Presentation,
    onSelect: () => get().togglePresentMode(),
  },
  capabilities.showInsights &&
    state.activeConnectionId !== null && {
      id: 'wallboard-kiosk',
      label: kioskActive ? 'Exit Wallboard Kiosk' : 'Wallboard Kiosk…',
      subtitle: kioskActive
        ? 'Exit fullscreen wallboard kiosk and restore panes (Esc)'
        : `Fullscreen auto-cycling dashboard wallboard (${shortcutText('CmdOrCtrl+Shift+K')})`,
      searchText: 'wallboard kiosk tv monitor fullscreen playlist auto-cycle slideshow refresh present',
      icon: MonitorPlay,
      onSelect: toggleWallboard,
    },
  {
    id: 'palette',
    label: 'Open Color Palette Theme Picker',
    subtitle: `Choose from ${PALETTE_COUNT} app-wide palettes`,
    icon: Palette,
    // Leaves the kiosk before asking for the popover, as the role settings do.
    onSelect: () => {
      exitWallboardKiosk()
      get().openThemePopover()
    },
  },
  {
    id: 'dark',
    label: 'Toggle Light / Dark Mode',
    subtitle: 'Switch appearance immediately',
    icon: Moon,
    onSelect: () => useThemeStore.getState().toggleDarkLight(),
  },
]

/**
 * The order here is the order of the commands in the list. A new group has no effect until it is
 * added.
 */
const GROUPS = [
  roleCommands,
  connectionCommands,
  sourceCommands,
  viewCommands,
  insightCommands,
  worksheetCommands,
  frameCommands,
]

/**
 * The first pass calls each group with the whole context, and the second drops gaps and completes
 * the rest. The id is set after the spread so that it replaces the short one: "sql" becomes
 * "cmd-sql", which keeps commands apart from objects with ids such as "saved-…". The category is
 * set only here, which is why Command leaves it out.
 */
export const listCommandItems = (context: CommandContext): CommandPaletteItem[] =>
  GROUPS.flatMap((group) => group(context)).flatMap((command) =>
    command ? { ...command, id: `cmd-${command.id}`, category: 'Commands' } : [],
  )
