/*
 * Turns stored things into palette items: the catalog's tables, views and routines, saved work,
 * connections and sample packs. listObjectItems walks the lists in a fixed order and passes each
 * entry to itemsOf, which picks words, icon and action by kind. Tables and views go on to
 * tableItems, since their actions depend on the user's habits; most other kinds share openItem.
 * Connections and sample packs have makers of their own, which the palette calls directly.
 */
import {
  Bookmark,
  ChartColumn,
  Code,
  Eye,
  FileSpreadsheet,
  GitBranch,
  SquareFunction,
  Table2,
  Zap,
} from 'lucide-react'
import { getEngineIcon } from '@/frontend/common/engineIcons'
import { getSampleIndustryIcon } from '@/frontend/common/sampleIcons'
import { type ExplorerItem, getItemLabel } from '@/frontend/state/items/explorerItem'
import type { ItemLists } from '@/frontend/state/items/itemLists'
import { openItem } from '@/frontend/state/items/openItem'
import { goToConnection } from '@/frontend/state/workbench/connections/goToConnection'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import { countOf, formatCount } from '@/shared/counts'
import type { CatalogTable } from '@/shared/data/schemaCatalog'
import type { InsightSource } from '@/shared/insights/insightSource'
import { isWizardSavedQuery } from '@/shared/queries/isWizardSavedQuery'
import type { SamplePackSummary } from '@/shared/samples/samplePackSummary'
import { DEFAULT_ROW_LIMIT } from '@/shared/sql/rowLimits/rowLimit'
import type { CommandPaletteItem } from './paletteItem'

/**
 * Read when an item is chosen, so the action comes from the store as it is then.
 */
const { getState: get } = useWorkbenchStore

/**
 * Keyed by the explorer item's kind. The prefix goes into the id, so a procedure and a function of
 * the same name still differ.
 */
const ROUTINES = {
  procedure: { prefix: 'proc', subtitle: 'Stored Procedure', icon: Code },
  function: { prefix: 'func', subtitle: 'Function', icon: SquareFunction },
  trigger: { prefix: 'trig', subtitle: 'Trigger', icon: Zap },
}

/**
 * Names the lists that are shown and their order. The constant type lets each name serve as a
 * checked key of ItemLists.
 */
const LISTED = [
  'tables',
  'views',
  'procedures',
  'functions',
  'triggers',
  'savedQueries',
  'insights',
  'worksheets',
] as const

interface Habits {
  /** A table opens with its rows, not with its schema. */
  isDataFirst: boolean
  /**
   * Whether the subtitle of a saved query carries the beginning of its SQL.
   */
  showsSql: boolean
}

/**
 * Line breaks and runs of spaces shrink to one space before the cut, so they don't use up the
 * length. "SELECT *", a line break and "  FROM a" cut at 10 gives "SELECT * F".
 */
const beginningOf = (sql: string, length: number) => sql.replace(/\s+/g, ' ').slice(0, length)

/**
 * A table gives its full name and a saved query the name kept in the source. Other sources give
 * their title or, if that is empty, the first 50 characters of their SQL.
 */
const describeSource = (source: InsightSource) => {
  if (source.kind === 'table') return source.fullName
  return source.kind === 'saved_query' ? source.nameSnapshot : source.title || beginningOf(source.sql, 50)
}

/**
 * Answers one item, or two for a table whose main item opens the schema: the second then offers
 * the rows. Views get a single item in either case.
 */
const tableItems = (
  kind: 'table' | 'view',
  table: CatalogTable,
  isDataFirst: boolean,
): CommandPaletteItem[] => {
  const { fullName, columns, rowCountEstimate } = table
  // Makes the action without running it. Without a limit, openTableGrid gets undefined for it.
  const openRows = (limit?: number) => () => void get().openTableGrid(table, limit)
  const own: CommandPaletteItem = {
    id: `${kind}-${fullName}`,
    category: 'Tables & Views',
    label: fullName,
    subtitle: `${kind === 'table' ? 'Table' : 'View'} · ${columns.length} cols`,
    icon: kind === 'table' ? Table2 : Eye,
    onSelect: isDataFirst ? openRows() : () => get().selectTable(table),
  }
  if (kind === 'view') return [own]
  // Compared with undefined, so an estimate of 0 is still shown.
  if (rowCountEstimate !== undefined) own.subtitle += ` · ~${formatCount(rowCountEstimate)} rows`
  // The main item opens the rows already, so a second one would only repeat it.
  if (isDataFirst) return [own]
  // The number is fixed text and doesn't follow DEFAULT_ROW_LIMIT, which the action passes on;
  // change the two together.
  const label = `Open Top 5,000: ${fullName}`
  return [
    own,
    {
      ...own,
      id: `grid-${fullName}`,
      label,
      subtitle: 'Data Grid preview',
      onSelect: openRows(DEFAULT_ROW_LIMIT),
    },
  ]
}

const itemsOf = (
  item: ExplorerItem,
  { isDataFirst, showsSql }: Habits,
): CommandPaletteItem | CommandPaletteItem[] => {
  const onSelect = () => openItem(item)
  switch (item.kind) {
    case 'table':
      return tableItems(item.kind, item.table, isDataFirst)
    case 'view':
      return tableItems(item.kind, item.view, isDataFirst)
    case 'savedQuery': {
      const { id, name, sql } = item.query
      const isVisual = isWizardSavedQuery(item.query)
      const kindWord = isVisual ? 'Visual Query' : 'SQL Query'
      return {
        id: `saved-${id}`,
        category: 'Saved Queries',
        label: name,
        subtitle: showsSql ? `${kindWord} · ${beginningOf(sql, 60)}` : kindWord,
        badge: isVisual ? { label: 'WIZARD', tone: 'warm' } : { label: 'SQL', tone: 'sky' },
        icon: isVisual ? GitBranch : Bookmark,
        onSelect,
      }
    }
    case 'insight': {
      const { id, name, visualType, source } = item.insight
      // Empty parts are filtered out before joining, so no dot is left hanging. The type
      // "pivot_grid" over a table "sales" reads "pivot grid · sales".
      const subtitle = [visualType.replaceAll('_', ' '), describeSource(source)].filter(Boolean).join(' · ')
      return {
        id: `insight-${id}`,
        category: 'Saved Vuzuveru',
        label: name,
        subtitle,
        icon: ChartColumn,
        onSelect,
      }
    }
    case 'worksheet': {
      const { id, name, sheetCount, sourceLabel } = item.worksheet
      const subtitle = [countOf(sheetCount, 'sheet'), sourceLabel].filter(Boolean).join(' · ')
      return {
        id: `worksheet-${id}`,
        category: 'Saved Worksheets',
        label: name,
        subtitle,
        icon: FileSpreadsheet,
        onSelect,
      }
    }
    case 'localFile':
      return connectionItem(item.fileConn)
    // Only the routine kinds are left here. A new kind of item needs a case above or an entry in
    // ROUTINES, or this lookup no longer type-checks.
    default: {
      const { prefix, ...look } = ROUTINES[item.kind]
      const label = getItemLabel(item)
      return { id: `${prefix}-${label}`, category: 'Programmability', label, ...look, onSelect }
    }
  }
}

/** The catalog, then what is saved for the connection. */
export const listObjectItems = (lists: ItemLists, habits: Habits): CommandPaletteItem[] =>
  LISTED.flatMap((list) => lists[list].flatMap((item) => itemsOf(item, habits)))

/**
 * Takes the profile alone, so it can be handed to map as it is. A profile without an environment
 * is shown as "local".
 */
export const connectionItem = ({
  id,
  name,
  type,
  environment = 'local',
}: ConnectionProfile): CommandPaletteItem => ({
  id: `conn-${id}`,
  category: 'Connections',
  label: name,
  subtitle: `${type.toUpperCase()} · ${environment}`,
  icon: getEngineIcon(type),
  onSelect: () => goToConnection(id),
})

/**
 * The words for searching also hold what the row doesn't show, such as table names and visual
 * tags, so a pack can be described by its contents. A ready pack is badged "SAMPLE", and another
 * status is shown in capitals.
 */
export const samplePackItem = (pack: SamplePackSummary): CommandPaletteItem => {
  const { id, name, slug, industry, tagline, category, tableNames, visualTags, status } = pack
  return {
    id: `sample-pack-${id}`,
    category: 'Sample Library',
    label: `${name} — ${industry}`,
    subtitle: tagline,
    searchText: [name, slug, industry, tagline, category, ...tableNames, ...visualTags]
      .join(' ')
      .toLowerCase(),
    badge: { label: status === 'ready' ? 'SAMPLE' : status.toUpperCase(), tone: 'warm' },
    icon: getSampleIndustryIcon(pack.iconKey),
    onSelect: () => void get().launchSamplePack(id),
  }
}
