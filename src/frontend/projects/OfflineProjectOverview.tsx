/*
 * Renders the page shown for an offline connection: its identity, cards for saved work that can be
 * opened without a live database, and a panel with the action that brings the live schema back.
 * The offline reason selects both the wording in TEXTS and the remedy in OFFLINE_REMEDIES, so the
 * two tables have to cover the same reasons. SavedWorkCards reads the saved items from the stores
 * by itself and doesn't depend on the reason.
 */
import { ChartColumn, FileCode, KeyRound, Sheet } from 'lucide-react'
import { getEngineIcon } from '@/frontend/common/engineIcons'
import { formatTypeLabel } from '@/frontend/common/formatTypeLabel'
import { getEnvironmentStyle } from '@/frontend/common/getEnvironmentStyle'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { findActiveProfile } from '@/frontend/state/workbench/connections/findActiveProfile'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Button } from '@/frontend/ui/Button'
import { Card } from '@/frontend/ui/Card'
import { EmptyState } from '@/frontend/ui/EmptyState'
import { IconTile } from '@/frontend/ui/IconTile'
import { Pill } from '@/frontend/ui/Pill'
import { Tag } from '@/frontend/ui/Tag'
import { Truncate } from '@/frontend/ui/Truncate'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import { countOf } from '@/shared/counts'
import { fileNameOf } from '@/shared/fileNameOf'
import { OFFLINE_REMEDIES, selectOfflineReason } from './offlineProject'
import { countInsights, formatHost, joinFacts } from './projectTexts'

/**
 * Keyed by the same reasons that selectOfflineReason returns, so a further reason needs an entry
 * here too. The status text is used twice, in the pill beside the name and as the title of the
 * live schema panel; the live text is that panel's body.
 */
const TEXTS = {
  needs_auth: {
    status: 'Sign in required',
    live: 'Sign in with your credentials to inspect live tables, views, indexes, and run queries. Credentials stay encrypted on this computer only.',
  },
  missing_file: {
    status: 'File not located',
    live: 'Locate the local data file on this computer to inspect tables and run live queries.',
  },
}

/**
 * Builds the line under the title in a fixed order: type, location, database, TLS. The host wins
 * as the location, and the file name is used only when formatHost gives nothing, as for a profile
 * that has just a file path. Parts that don't apply are handed to joinFacts as empty or false
 * values.
 */
const describeTarget = (connection: ConnectionProfile): string =>
  joinFacts(
    formatTypeLabel(connection.type),
    formatHost(connection) || fileNameOf(connection.filePath ?? ''),
    connection.database,
    connection.encryptTls && 'TLS',
  )

/** Each opens the first of its kind. */
const SavedWorkCards = () => {
  // These three lists are subscribed to, so the titles and the disabled state of the cards follow
  // the stores. The counts are the lengths of the lists as they stand, with no filtering here.
  const queries = useWorkbenchStore((state) => state.savedQueries)
  const insights = useInsightsStore((state) => state.savedInsights)
  const worksheets = useWorkbenchStore((state) => state.savedWorksheets)
  // The actions are read once per render through getState instead of a selector, since they are
  // only called from clicks and needn't cause a render.
  const { openSavedQuery, openSavedInsightInTab, openSavedWorksheet } = useWorkbenchStore.getState()
  const opens = <Item,>([first]: Item[], open: (item: Item) => Promise<void>) => ({
    disabled: !first,
    // The card is disabled for an empty list, and the check on first also keeps open from being
    // called with undefined. With three saved queries the click opens the one at index 0; with
    // none it does nothing. The void drops the promise, so the handler doesn't wait for the item
    // to open.
    onClick: () => first && void open(first),
  })
  return (
    <div className="grid gap-3 @2xl:grid-cols-3">
      <Card
        size="tall"
        icon={FileCode}
        title={countOf(queries.length, 'Saved Query', 'Saved Queries')}
        detail="Browse and edit imported SQL & Visual Brackwell definitions offline."
        {...opens(queries, (query) => openSavedQuery(query, false))}
      />
      <Card
        size="tall"
        icon={ChartColumn}
        title={countInsights(insights.length)}
        detail="Review chart definitions, pivot configurations, and dashboard layouts."
        {...opens(insights, openSavedInsightInTab)}
      />
      <Card
        size="tall"
        icon={Sheet}
        title={countOf(worksheets.length, 'Worksheet')}
        detail="Open imported spreadsheet models, formulas, and cached row snapshots."
        {...opens(worksheets, openSavedWorksheet)}
      />
    </div>
  )
}

/** In place of the database's overview, while the connection is open offline. */
export const OfflineProjectOverview = () => {
  const reason = useWorkbenchStore(selectOfflineReason)
  const connection = useWorkbenchStore(findActiveProfile)
  // Both values can turn null while this is mounted, for example once a catalog has loaded. The
  // lookups below index by reason and read the profile, so they have to come after this check.
  if (!reason || !connection) return null
  const environment = getEnvironmentStyle(connection.environment)
  const { sign, icon, label, run } = OFFLINE_REMEDIES[reason]
  return (
    <div className="@container h-full overflow-y-auto">
      <div className="mx-auto grid max-w-260 grid-cols-1 gap-6 px-6 py-5">
        <header className="flex items-center gap-3">
          <IconTile icon={getEngineIcon(connection.type)} size="large" />
          <div className="min-w-0">
            <div className="flex items-center gap-2.5">
              <h1 className="min-w-0 select-text font-semibold text-xl tracking-tight">
                <Truncate>{connection.name}</Truncate>
              </h1>
              <Tag tone={environment.tone}>{environment.label}</Tag>
              <Pill tone="amber" icon={KeyRound} className="shrink-0">
                {TEXTS[reason].status}
              </Pill>
            </div>
            <Truncate className="select-text font-mono text-muted text-sm">
              {describeTarget(connection)}
            </Truncate>
          </div>
        </header>
        <section>
          <header className="mb-2.5 flex flex-wrap items-baseline justify-between gap-x-4">
            <h2 className="font-semibold">Imported Workspace Assets (Ready to Browse Offline)</h2>
            <span className="text-muted text-sm">Open any item from the left sidebar</span>
          </header>
          <SavedWorkCards />
        </section>
        <section>
          <h2 className="mb-2.5 font-semibold">Live Schema &amp; Tables</h2>
          <div className="rounded-xl border border-hairline border-dashed">
            <EmptyState
              icon={sign}
              title={TEXTS[reason].status}
              actions={
                <Button variant="primary" icon={icon} onClick={() => run(connection)}>
                  {label}
                </Button>
              }
            >
              {TEXTS[reason].live}
            </EmptyState>
          </div>
        </section>
      </div>
    </div>
  )
}
