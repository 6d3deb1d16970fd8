/*
 * Decides which commands a library item offers, in what order and under which name in each place.
 * `commandsOf` branches on the item's kind and leaves saved queries and tables to helpers of their
 * own; the user's capabilities then rule out single entries. `listItemCommands` is the way in and
 * removes the entries that were ruled out. Nothing happens while the list is built: the work sits
 * in each command's `run`, which mostly calls `itemActions` or the workbench store.
 */
import {
  Bookmark,
  Copy,
  Database,
  Download,
  Eye,
  GitBranch,
  LayoutGrid,
  Play,
  RefreshCw,
  Sparkles,
  Wrench,
} from 'lucide-react'
import type { ItemOf, LibraryItem } from '@/frontend/library/pipeline/libraryItem'
import { duplicateInsight, refreshInsight } from '@/frontend/state/items/insightActions'
import { openSavedQueryAsInsight } from '@/frontend/state/items/openItem'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { Icon } from '@/frontend/ui/icon'
import type { CatalogTable } from '@/shared/data/schemaCatalog'
import { isWizardSavedQuery } from '@/shared/queries/isWizardSavedQuery'
import type { RoleCapabilities } from '@/shared/roles/roleCapabilities'
import {
  copyDefinition,
  openForExport,
  openLibraryItem,
  queryTable,
  scriptCall,
  tableOfItem,
} from './itemActions'

/** An action on an item, with its name in each place. A place without a name doesn't offer it. */
interface ItemCommand {
  card: string
  /**
   * `LibraryItemRow` also uses this name as the React key, so two commands of one item must not
   * share it.
   */
  row?: string
  /**
   * `libraryItemMenu` skips a command that lacks this name.
   */
  menu?: string
  icon: Icon
  tooltip?: string
  /** Leads to a query that wipes data. */
  isWarning?: boolean
  /**
   * The row hands this directly to `onClick`, so it is called with an event. The commands here
   * take no parameters and ignore it.
   */
  run: () => unknown
}

/**
 * `false` stands for a command that isn't offered, which lets conditions be written inside the
 * lists. `listItemCommands` takes these out again.
 */
type Commands = (ItemCommand | false)[]

const getWorkbench = useWorkbenchStore.getState

/**
 * The first entry is there for every saved query and opens it in the wizard or as SQL. The other
 * two depend on capabilities, and the insight one also on the query neither writing nor
 * administering.
 */
const queryCommands = (item: ItemOf<'savedQuery'>, can: RoleCapabilities): Commands => {
  const { query, safety } = item
  const open = () => openLibraryItem(item)
  // A destructive query gets "Review" in place of "Run". That command has neither a `row` nor a
  // `menu` name, so it is missing from rows and menus, and its `run` opens the text instead of
  // running it.
  const isDestructive = safety.badge === 'DESTRUCTIVE'
  return [
    isWizardSavedQuery(query) && can.showBrackwell
      ? {
          card: 'Open Wizard',
          row: 'Open',
          menu: 'Open in Brackwell',
          icon: Bookmark,
          run: () => getWorkbench().openSavedQuery(query, false, 'wizard'),
        }
      : { card: 'Open', row: 'Open', menu: 'Open in SQL Editor', icon: Bookmark, run: open },
    can.showSqlEditor &&
      (isDestructive
        ? {
            card: 'Review',
            icon: Play,
            tooltip: 'Open in SQL Editor to review before running',
            isWarning: true,
            run: open,
          }
        : {
            card: 'Run',
            row: 'Run',
            menu: 'Run Query',
            icon: Play,
            tooltip: 'Run query',
            // `true` is passed where the opening commands pass `false`; this is what sets running
            // apart from opening.
            run: () => getWorkbench().openSavedQuery(query, true),
          }),
    can.showInsights &&
      !safety.isWriteOrAdmin && {
        card: 'Insight',
        icon: Sparkles,
        run: () => openSavedQueryAsInsight(query),
      },
  ]
}

const tableCommands = (table: CatalogTable, can: RoleCapabilities): Commands => {
  // Tables and views share these commands and differ just in this word, which also ends up in the
  // menu name: "Inspect Schema" or "Inspect Definition".
  const shape = table.kind === 'table' ? 'Schema' : 'Definition'
  return [
    {
      card: 'Data',
      row: 'Data',
      menu: 'Open Data Grid',
      icon: Eye,
      run: () => getWorkbench().openTableGrid(table),
    },
    {
      card: shape,
      row: shape,
      menu: `Inspect ${shape}`,
      icon: Wrench,
      run: () => getWorkbench().selectTable(table, false),
    },
    can.showSqlEditor && {
      card: 'Query',
      row: 'New Query',
      menu: 'New SELECT Query',
      icon: GitBranch,
      run: () => queryTable(table),
    },
  ]
}

const commandsOf = (item: LibraryItem, can: RoleCapabilities): Commands => {
  // Shared by the kinds whose main command does the same as a plain click on the item.
  const run = () => openLibraryItem(item)
  switch (item.kind) {
    case 'insight': {
      const { insight } = item
      return [
        { card: 'Open', row: 'Open', menu: 'Open Insight', icon: Sparkles, run },
        {
          card: 'Refresh',
          menu: 'Open & Refresh Dataset',
          icon: RefreshCw,
          tooltip: 'Open and refresh dataset',
          run: () => refreshInsight(insight),
        },
        {
          card: 'Duplicate',
          menu: 'Duplicate Insight',
          icon: Copy,
          tooltip: 'Duplicate insight',
          run: () => duplicateInsight(insight.id, insight.name),
        },
      ]
    }
    case 'savedQuery':
      return queryCommands(item, can)
    case 'worksheet':
      return [
        { card: 'Open', row: 'Open', menu: 'Open Worksheet', icon: LayoutGrid, run },
        {
          card: 'Duplicate',
          menu: 'Duplicate Worksheet',
          icon: Copy,
          run: () => getWorkbench().duplicateSavedWorksheet(item.worksheet.id),
        },
        { card: 'Export', icon: Download, run: () => openForExport(item) },
      ]
    case 'table':
    case 'view':
      return tableCommands(tableOfItem(item), can)
    case 'localFile':
      return [{ card: 'Connect', row: 'Open', menu: 'Connect to File', icon: Database, run }]
    // Procedures, functions and triggers are left over here, and all three carry a `routine`. A
    // new kind without one would fail to compile at the line below until it gets a case of its
    // own.
    default: {
      // `Boolean` is needed around the definition below: with a bare `&&`, an `undefined` or empty
      // definition would itself land in the list and slip past the filter, which compares with
      // `false` alone.
      const { routine } = item
      return [
        { card: 'Definition', row: 'Definition', menu: 'View Definition', icon: Eye, run },
        item.kind === 'procedure' &&
          can.showSqlEditor && {
            card: 'Script EXEC',
            row: 'Script EXEC',
            menu: 'Script EXEC / CALL',
            icon: Play,
            run: () => scriptCall(routine),
          },
        Boolean(routine.definition) && {
          card: 'Copy DDL',
          menu: 'Copy DDL',
          icon: Copy,
          run: () => copyDefinition(routine),
        },
      ]
    }
  }
}

/** The main one first. */
export const listItemCommands = (item: LibraryItem, can: RoleCapabilities): ItemCommand[] =>
  commandsOf(item, can).filter((command) => command !== false)
