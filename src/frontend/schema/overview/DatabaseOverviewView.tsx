/*
 * Builds the page shown for the active database, or an invitation to connect when no catalog is
 * loaded. The figures are computed once from the catalog and handed, together with it, to the
 * header and to one of three layouts, chosen by the user's role. Each layout arranges shared
 * sections in its own order, and the capabilities decide which of them appear. The sections get
 * their data from the passed catalog and figures or read the stores themselves.
 */
import { Database } from 'lucide-react'
import { type ComponentType, type ReactNode, useMemo } from 'react'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { useCapabilities, useRoleStore } from '@/frontend/roles/roleStore'
import { FigureStrip } from '@/frontend/schema/FigureStrip'
import { useInspectedSource } from '@/frontend/schema/useInspectedSource'
import { findActiveProfile } from '@/frontend/state/workbench/connections/findActiveProfile'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Callout } from '@/frontend/ui/Callout'
import { CornerRoom } from '@/frontend/ui/cornerRoom'
import { cx } from '@/frontend/ui/cx'
import { EmptyState } from '@/frontend/ui/EmptyState'
import { isReadOnlySource } from '@/shared/connections/isReadOnlySource'
import type { SchemaCatalog } from '@/shared/data/schemaCatalog'
import type { WorkspaceRole } from '@/shared/roles/workspaceRole'
import { isZozorUdConnection } from '@/shared/samples/zozorUdIds'
import { computeDatabaseOverviewStats, type DatabaseOverviewStats } from './computeDatabaseOverviewStats'
import { OverviewHeader } from './OverviewHeader'
import { analystFigures, dbaFigures, developerFigures } from './overviewFigures'
import { RecentQueriesSection } from './RecentQueriesSection'
import { InsightCardsSection, SavedInsightsListSection, SavedQueriesSection } from './SavedWorkSections'
import { SchemaHealthSection } from './SchemaHealthSection'
import {
  BrowseTablesSection,
  EntityHubsSection,
  LargestTablesSection,
  ProgrammabilitySection,
} from './TableSections'
import { ZozorUdFederationCard } from './ZozorUdFederationCard'

/** Side by side where there is room. A column with nothing in it leaves its room to the other. */
const Columns = ({ children }: { children: ReactNode }) => (
  <div className="flex flex-col gap-4 @4xl:flex-row @4xl:items-start">{children}</div>
)

/**
 * In a wide container the space is shared by weight: a wide column beside a plain one gets 7 of 12
 * parts, while two plain ones get equal halves. A column whose sections all render nothing has no
 * child elements, so it is hidden and takes neither width nor gap.
 */
const Column = ({ isWide, children }: { isWide?: boolean; children: ReactNode }) => (
  <div className={cx('flex min-w-0 flex-col gap-4 empty:hidden', isWide ? '@4xl:flex-7' : '@4xl:flex-5')}>
    {children}
  </div>
)

/**
 * The figures must be those computed from this same catalog, since sections of one page use both.
 */
interface LayoutProps {
  catalog: SchemaCatalog
  stats: DatabaseOverviewStats
}

/**
 * Without the technical health capability the second column is left out altogether, and the wide
 * one fills the row.
 */
const DeveloperLayout = ({ catalog: { databaseName }, stats }: LayoutProps) => {
  const { showSqlEditor, showTechnicalSchemaHealth } = useCapabilities()
  return (
    <>
      <FigureStrip figures={developerFigures(stats)} />
      <Columns>
        <Column isWide>
          <LargestTablesSection stats={stats} />
          <SavedQueriesSection databaseName={databaseName} />
          <SavedInsightsListSection />
          {showSqlEditor && <RecentQueriesSection databaseName={databaseName} stats={stats} />}
        </Column>
        {showTechnicalSchemaHealth && (
          <Column>
            <EntityHubsSection stats={stats} />
            <SchemaHealthSection stats={stats} />
          </Column>
        )}
      </Columns>
    </>
  )
}

/**
 * Puts schema health first in the wide column, before the tables, and moves the saved work to the
 * side column. The side column is rendered whatever the capabilities are, because the saved
 * queries and insights don't depend on them here.
 */
const DbaLayout = ({ catalog, stats }: LayoutProps) => {
  const { showSqlEditor, showTechnicalSchemaHealth, showProgrammability } = useCapabilities()
  const { databaseName } = catalog
  const { profile } = useInspectedSource()
  // The call to fix something is promoted only for a known profile that can be written to. An
  // unknown profile counts as not fixable.
  const canFix = profile !== undefined && !isReadOnlySource(profile)
  return (
    <>
      <FigureStrip figures={dbaFigures(stats)} />
      <Columns>
        <Column isWide>
          {showTechnicalSchemaHealth && <SchemaHealthSection stats={stats} promoteFixCta={canFix} />}
          <LargestTablesSection stats={stats} showSchemaBtn />
          {showSqlEditor && <RecentQueriesSection databaseName={databaseName} stats={stats} />}
        </Column>
        <Column>
          {showTechnicalSchemaHealth && <EntityHubsSection stats={stats} showSchemaJump />}
          {showProgrammability && <ProgrammabilitySection catalog={catalog} />}
          <SavedQueriesSection databaseName={databaseName} />
          <SavedInsightsListSection />
        </Column>
      </Columns>
    </>
  )
}

/**
 * Leads with saved insights across the full width, then saved queries beside the tables to browse.
 * Schema health comes last, in a second pair of columns, and only with its capability.
 */
const AnalystLayout = ({ catalog, stats }: LayoutProps) => {
  const { showInsights, showTechnicalSchemaHealth } = useCapabilities()
  const insights = useInsightsStore((state) => state.savedInsights)
  // Selecting the number and not the list spares a render when a saved query is edited but none is
  // added or removed.
  const queryCount = useWorkbenchStore((state) => state.savedQueries.length)
  return (
    <>
      <FigureStrip figures={analystFigures(stats, insights, queryCount)} />
      {showInsights && <InsightCardsSection />}
      <Columns>
        <Column>
          <SavedQueriesSection databaseName={catalog.databaseName} businessFriendly />
        </Column>
        <Column>
          <BrowseTablesSection catalog={catalog} />
        </Column>
      </Columns>
      {showTechnicalSchemaHealth && (
        <Columns>
          <Column>
            <SchemaHealthSection stats={stats} />
          </Column>
          <Column>
            <EntityHubsSection stats={stats} />
          </Column>
        </Columns>
      )}
    </>
  )
}

/**
 * Typed as a record over the roles, so a new role doesn't compile until it has a layout here.
 */
const layouts: Record<WorkspaceRole, ComponentType<LayoutProps>> = {
  developer: DeveloperLayout,
  dba: DbaLayout,
  analyst: AnalystLayout,
}

const Overview = ({ catalog }: { catalog: SchemaCatalog }) => {
  // Recomputed only when the catalog object is replaced. Renders for a change of role keep the
  // figures, and a catalog changed in place would keep its old ones.
  const stats = useMemo(() => computeDatabaseOverviewStats(catalog), [catalog])
  // The layouts are constants outside the component, so the chosen one keeps its identity and its
  // state between renders. A change of role swaps the whole layout and mounts its sections anew.
  const Layout = layouts[useRoleStore((state) => state.role)]
  // Asked inside the selector, so that the page renders again when the answer changes, not
  // whenever something else in the store does.
  const isZozorUd = useWorkbenchStore((state) =>
    isZozorUdConnection(findActiveProfile(state), catalog.databaseName),
  )
  return (
    <article aria-label="Database overview" className="flex h-full flex-col">
      <OverviewHeader catalog={catalog} stats={stats} />
      <div className="@container min-h-0 flex-1 overflow-y-auto">
        <div className="flex flex-col gap-4 px-5 py-4">
          {isZozorUd && <ZozorUdFederationCard />}
          {catalog.notices && (
            <Callout kind="info">
              <p className="whitespace-pre-wrap">{catalog.notices.join('\n')}</p>
            </Callout>
          )}
          <Layout catalog={catalog} stats={stats} />
          <CornerRoom />
        </div>
      </div>
    </article>
  )
}

/** The connection's home: what its database holds, what is wrong with it, and what was saved for it. */
export const DatabaseOverviewView = () => {
  const catalog = useWorkbenchStore((state) => state.catalog)
  // The rest is a component of its own because its hooks need a catalog, and hooks can't be called
  // after a conditional return.
  if (catalog) return <Overview catalog={catalog} />
  return (
    <>
      <h1 className="sr-only">Database explorer</h1>
      <EmptyState icon={Database} title="No active database">
        Connect to a database or open the Sample Workspace to explore tables and run queries.
      </EmptyState>
    </>
  )
}
