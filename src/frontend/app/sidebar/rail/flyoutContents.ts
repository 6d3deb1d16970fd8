/*
 * Turns a rail category into the data a flyout shows: rows, the text and button for an empty list,
 * header actions and footer links. buildFlyout sends connections down their own path; other
 * categories are listed, cut to their top items and mapped to rows with an icon, tint, badge and
 * click action. Nothing here subscribes to the workbench store: the context passed in supplies
 * what is shown, and get reads the store when an action runs. filterRows later narrows the
 * finished rows.
 */
import { LayoutDashboard, Plus } from 'lucide-react'
import { ENGINE_LABELS } from '@/frontend/common/formatTypeLabel'
import { getEnvironmentStyle } from '@/frontend/common/getEnvironmentStyle'
import { getInsightVisualBadge } from '@/frontend/insights/insightVisuals'
import { getCategoryMruEntries, type LibraryMruMap } from '@/frontend/library/recencyMap'
import { SIDEBAR_TOP_LIMIT } from '@/frontend/library/recencyRanking'
import { type ExplorerItem, getItemId, getItemLabel, getItemName } from '@/frontend/state/items/explorerItem'
import { isItemShown } from '@/frontend/state/items/isItemShown'
import { getItemIcon } from '@/frontend/state/items/itemIcon'
import { handleNewSavedQueryAction } from '@/frontend/state/items/newQuery'
import { openItem } from '@/frontend/state/items/openItem'
import { pickTopItems } from '@/frontend/state/items/pickTopItems'
import { goToConnection } from '@/frontend/state/workbench/connections/goToConnection'
import { openNewInsight, startDashboard } from '@/frontend/state/workbench/tabs/newTab'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { Icon } from '@/frontend/ui/icon'
import type { Tone } from '@/frontend/ui/tone'
import { countOf, formatCount, formatRowCount } from '@/shared/counts'
import type { VisualType } from '@/shared/insights/visualType'
import { ROUTINE_CATEGORIES } from '@/shared/library/libraryCategory'
import { isWizardSavedQuery } from '@/shared/queries/isWizardSavedQuery'
import type { RoleCapabilities } from '@/shared/roles/roleCapabilities'
import { libraryOf, listCategory, type RailCategory, type RailContext } from './railItems'

interface FlyoutAction {
  label: string
  run: () => void
}

type FlyoutBadge = { label: string; tone?: Tone } | { label: string; visualType: VisualType }

export interface RailFlyoutRow {
  key: string
  label: string
  icon?: Icon | undefined
  /** A text colour's class. */
  iconColor?: string | undefined
  dotColor?: string
  badge: FlyoutBadge | undefined
  active: boolean
  onSelect: () => void
}

/**
 * Both parts are optional: a category in which nothing can be created yields an empty object, and
 * the flyout then shows neither button.
 */
interface Creation {
  emptyCta?: FlyoutAction
  headerActions?: (FlyoutAction & { icon: Icon })[]
}

interface RailFlyoutData extends Creation {
  rows: RailFlyoutRow[]
  emptyText: string
  libraryFooter?: FlyoutAction
  onOpenInSidebar: () => void
}

export interface FlyoutContext extends RailContext {
  capabilities: RoleCapabilities
  mruByConnection: LibraryMruMap
  activeInsightId: string | null
}

const { getState: get } = useWorkbenchStore

const EMPTY_TEXTS: Record<RailCategory, string> = {
  favorites: 'Right-click any item to star',
  insights: 'No insights yet',
  worksheets: 'No worksheets yet',
  savedQueries: 'No saved queries yet',
  tables: 'No tables found',
  views: 'No views found',
  routines: 'No routines found',
}

/** Among the favourites a badge tells the kinds apart; elsewhere it may give a figure. */
const badgeOf = (item: ExplorerItem, isFavorite: boolean): FlyoutBadge | undefined => {
  switch (item.kind) {
    case 'insight': {
      const { visualType } = item.insight
      // The row draws this badge from visualType; the label is there for filterRows, which
      // searches badge labels.
      return { label: getInsightVisualBadge(visualType)?.label ?? '', visualType }
    }
    case 'worksheet':
      // The sheet count gives way to the kind among the favourites, where drafts are also marked.
      if (!isFavorite) return { label: countOf(item.worksheet.sheetCount, 'sheet'), tone: 'mint' }
      return item.worksheet.isDraft ? { label: 'Draft', tone: 'amber' } : { label: 'Sheet', tone: 'mint' }
    case 'savedQuery':
      return isWizardSavedQuery(item.query)
        ? { label: 'WIZARD', tone: 'warm' }
        : { label: 'SQL', tone: 'sky' }
    case 'table': {
      const { rowCountEstimate } = item.table
      if (isFavorite) return { label: 'Table' }
      // An unknown estimate gives no badge, while an estimate of 0 still gives one.
      return rowCountEstimate === undefined ? undefined : { label: formatRowCount(rowCountEstimate) }
    }
    case 'localFile':
      return { label: item.fileConn.type }
    default:
      // Views, procedures, functions and triggers end up here, so a new kind of item needs an
      // entry in this table or a case above.
      return {
        label: { view: 'View', procedure: 'Proc', function: isFavorite ? 'Func' : 'Fn', trigger: 'Trig' }[
          item.kind
        ],
      }
  }
}

/** Among the favourites a saved query's badge has the colour. */
const tintOf = (item: ExplorerItem, isFavorite: boolean): string | undefined => {
  if (item.kind === 'worksheet') return 'text-mint-fg'
  if (item.kind !== 'savedQuery' || isFavorite) return undefined
  return isWizardSavedQuery(item.query) ? 'text-accent' : 'text-sky-fg'
}

/**
 * Favourites come back whole and in their own order; other categories are cut down by pickTopItems
 * with the help of recent use.
 */
const topItemsOf = (category: RailCategory, context: FlyoutContext): ExplorerItem[] => {
  const items = listCategory(category, context)
  if (category === 'favorites') return items
  const kinds = category === 'routines' ? ROUTINE_CATEGORIES : ([category] as const)
  // Routines gather recent entries from several kinds, one kind after another, so the joined list
  // need not be in order of time.
  const used = kinds.flatMap((kind) =>
    getCategoryMruEntries(context.mruByConnection, context.activeConnectionId, kind),
  )
  return pickTopItems(kinds[0], items, used).visible
}

/** One way to create: in the header, and in the empty list under another name. */
const creation = (label: string, emptyLabel: string, run: () => void) => ({
  emptyCta: { label: emptyLabel, run },
  headerActions: [{ label, icon: Plus, run }],
})

const creationOf = (
  category: RailCategory,
  { capabilities, activeConnectionId }: FlyoutContext,
): Creation => {
  // Without an active connection, insights fall through the tests below to the empty result, so no
  // creation is offered.
  if (category === 'insights' && activeConnectionId) {
    const { emptyCta, headerActions } = creation('New Insight', 'Create first insight', () =>
      openNewInsight('bar'),
    )
    const dashboard = { label: 'New Dashboard', icon: LayoutDashboard, run: () => void startDashboard() }
    return { emptyCta, headerActions: [dashboard, ...headerActions] }
  }
  if (category === 'worksheets')
    return creation('New Blank Worksheet', 'Create first worksheet', () => get().openBlankWorksheet())
  if (category !== 'savedQueries') return {}
  // The SQL editor takes precedence when a role has both capabilities. Both branches run the same
  // action, so just the wording differs here; with neither, no creation is offered.
  if (capabilities.showSqlEditor) return creation('New SQL Query', 'Create query', handleNewSavedQueryAction)
  return capabilities.showBrackwell
    ? creation('New Visual Query', 'Create visual query', handleNewSavedQueryAction)
    : {}
}

/**
 * Lists the connections in the order given, without ranking or limit. It sets no libraryFooter,
 * which makes the flyout use onOpenInSidebar for its main footer link.
 */
const connectionsFlyout = ({
  connections,
  activeConnectionId,
  onJumpToConnections,
}: FlyoutContext): RailFlyoutData => ({
  rows: connections.map(({ id, name, type, environment }) => ({
    key: id,
    label: name,
    dotColor: getEnvironmentStyle(environment).dot,
    badge: { label: ENGINE_LABELS[type] },
    active: id === activeConnectionId,
    onSelect: () => goToConnection(id),
  })),
  emptyText: 'No saved connections yet',
  ...creation('New Connection', 'New Connection', () => get().openConnectModal()),
  onOpenInSidebar: onJumpToConnections,
})

export const buildFlyout = (
  category: RailCategory | 'connections',
  title: string,
  context: FlyoutContext,
): RailFlyoutData => {
  if (category === 'connections') return connectionsFlyout(context)
  // Favourites use the item's name instead of its label. Keys start with the kind, so a table and
  // a view with equal ids don't collide in a mixed list.
  const isFavorite = category === 'favorites'
  // Counts the full list, not the rows shown. With 150 insights and nine rows the footer reads All
  // 150; a total within the limit gives the Open wording instead. For favourites the limit is 0,
  // so a single one already gives All 1.
  const total = listCategory(category, context).length
  return {
    rows: topItemsOf(category, context).map((item) => ({
      key: `${item.kind}:${getItemId(item)}`,
      label: isFavorite ? getItemName(item) : getItemLabel(item),
      icon: getItemIcon(item),
      iconColor: tintOf(item, isFavorite),
      badge: badgeOf(item, isFavorite),
      active: isItemShown(item, context, context.activeInsightId),
      onSelect: () => openItem(item),
    })),
    emptyText: EMPTY_TEXTS[category],
    ...creationOf(category, context),
    libraryFooter: {
      label:
        total > (isFavorite ? 0 : SIDEBAR_TOP_LIMIT)
          ? `All ${formatCount(total)} ${title}`
          : `Open ${title} Library`,
      run: () => get().openLibraryTab(libraryOf(category, context)),
    },
    onOpenInSidebar: () => context.onJumpToSection(category),
  }
}

export const filterRows = (rows: readonly RailFlyoutRow[], typed: string): RailFlyoutRow[] => {
  // The search ignores case and outer spaces: ' PROC ' becomes 'proc' and finds rows with the
  // badge Proc.
  const filter = typed.trim().toLowerCase()
  return rows.filter(({ label, badge }) =>
    [label, badge?.label].some((text) => text?.toLowerCase().includes(filter)),
  )
}
