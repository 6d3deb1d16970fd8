/*
 * Renders the top of the database overview: name, environment, facts about the connection, and
 * buttons for what to do next. The catalog supplies the name, dialect and refresh time, and the
 * profile supplies the endpoint and the tags, which are left out without one. The role sets the
 * order of the next steps, and the capabilities and the figures decide which of them are offered.
 * Their handlers call the workbench store or open new tabs.
 */
import {
  ChartColumn,
  CodeXml,
  Database,
  GitBranch,
  LayoutDashboard,
  Lock,
  RefreshCw,
  ScanSearch,
  Shield,
  Sparkles,
} from 'lucide-react'
import { getEngineIcon } from '@/frontend/common/engineIcons'
import { getEnvironmentStyle } from '@/frontend/common/getEnvironmentStyle'
import { ObjectHeader } from '@/frontend/common/ObjectHeader'
import { useMinute } from '@/frontend/common/useMinute'
import { useCapabilities, useRoleStore } from '@/frontend/roles/roleStore'
import { useInspectedSource } from '@/frontend/schema/useInspectedSource'
import { openNewInsight, startDashboard } from '@/frontend/state/workbench/tabs/newTab'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Button } from '@/frontend/ui/Button'
import { IconButton } from '@/frontend/ui/IconButton'
import type { Icon } from '@/frontend/ui/icon'
import { Tag } from '@/frontend/ui/Tag'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import type { CatalogTable, SchemaCatalog } from '@/shared/data/schemaCatalog'
import { DIALECT_DISPLAY_LABELS } from '@/shared/data/sqlDialect'
import type { WorkspaceRole } from '@/shared/roles/workspaceRole'
import { buildSelectSql } from '@/shared/sql/objectSql'
import type { DatabaseOverviewStats } from './computeDatabaseOverviewStats'
import { formatRelativeTime } from './formatFigures'

/**
 * A host wins over a file path, and its port is added if there is one: "localhost" with 5432 gives
 * "localhost:5432". For a file only the last part is kept, split at both kinds of slash, so
 * "C:\data\shop.db" gives "shop.db". With neither, the result is undefined.
 */
const findEndpoint = ({ host, port, filePath }: ConnectionProfile): string | undefined => {
  if (host) return port ? `${host}:${port}` : host
  return filePath?.split(/[/\\]/).at(-1)
}

/**
 * The name goes into a one-line SQL comment, so line breaks in it must be turned into spaces.
 * Otherwise the rest of the name would land on a line of its own and be read as SQL. Without a
 * table the starter is a plain SELECT 1.
 */
const writeStarter = ({ databaseName, dialect }: SchemaCatalog, table: CatalogTable | undefined): string =>
  `-- ${databaseName.replace(/\s+/g, ' ')}\n${table ? buildSelectSql(table, dialect) : 'SELECT 1;'}`

type ActionName = 'sql' | 'insight' | 'dashboard' | 'wizard' | 'inspect'

/** The first is the role's main action. */
const ACTIONS_OF_ROLE: Record<WorkspaceRole, ActionName[]> = {
  analyst: ['insight', 'dashboard', 'wizard', 'sql'],
  dba: ['sql', 'inspect', 'wizard', 'insight'],
  developer: ['sql', 'wizard', 'insight'],
}

interface OverviewHeaderProps {
  catalog: SchemaCatalog
  stats: DatabaseOverviewStats
}

const NextSteps = ({ catalog, stats }: OverviewHeaderProps) => {
  const role = useRoleStore((state) => state.role)
  const { showSqlEditor, showInsights, showBrackwell } = useCapabilities()
  const { createSqlTab, setActiveView, selectTable } = useWorkbenchStore.getState()
  const largestTable = stats.largestTables[0]?.table
  // The first table of the first health finding, or the largest one if there is no finding or it
  // names no table. In an empty database it stays undefined, and the inspect action is dropped.
  const firstHealthTable = stats.healthFindings[0]?.tables[0] ?? largestTable
  // Each entry is false or undefined when its action isn't available. The record must still name
  // every action, so a new one can't be forgotten here.
  const actions: Record<ActionName, { label: string; icon: Icon; run: () => void } | false | undefined> = {
    sql: showSqlEditor && {
      label: 'New SQL',
      icon: CodeXml,
      run: () => createSqlTab(catalog.databaseName, writeStarter(catalog, largestTable)),
    },
    insight: showInsights && { label: 'New Insight', icon: ChartColumn, run: () => openNewInsight('bar') },
    dashboard: showInsights && {
      label: 'New Dashboard',
      icon: LayoutDashboard,
      run: () => void startDashboard(),
    },
    wizard: showBrackwell && { label: 'Brackwell', icon: GitBranch, run: () => setActiveView('wizard') },
    inspect: firstHealthTable && {
      label: 'Inspect Schema',
      icon: ScanSearch,
      run: () => selectTable(firstHealthTable, false),
    },
  }
  // The place comes from the role's full list, before unavailable actions drop out. So if the
  // first one is missing, no other takes over the primary look: an analyst without insights gets
  // the wizard at place 2, as a standard button.
  return ACTIONS_OF_ROLE[role].map((name, place) => {
    const action = actions[name]
    return (
      action && (
        <Button
          key={name}
          variant={place === 0 ? 'primary' : 'standard'}
          icon={action.icon}
          onClick={action.run}
        >
          {action.label}
        </Button>
      )
    )
  })
}

export const OverviewHeader = ({ catalog, stats }: OverviewHeaderProps) => {
  const { databaseName, dialect, refreshedAt } = catalog
  // The age of the last refresh is measured against this time, so the fact moves on with each new
  // value from the hook, even if the catalog stays the same.
  const now = useMinute()
  const { profile, environment } = useInspectedSource()
  const isRefreshing = useWorkbenchStore((state) => state.catalogLoading)
  // Only an analyst gets the lock badge, and only when both cell editing and schema tools are off.
  // The Read-Only tag further down is separate and comes from the profile.
  const isAnalyst = useRoleStore((state) => state.role === 'analyst')
  const { showAiAssistant, allowInlineCellEditing, allowSchemaDdlTools } = useCapabilities()
  const { refreshCatalog, setAiDrawerOpen } = useWorkbenchStore.getState()
  const { label, tone } = getEnvironmentStyle(environment)
  return (
    <ObjectHeader
      icon={profile ? getEngineIcon(profile.type) : Database}
      title={databaseName}
      badge={
        <>
          <Tag tone={tone} icon={Shield}>
            {environment === 'local' ? label : `${label} · Guardrails Active`}
          </Tag>
          {isAnalyst && !allowInlineCellEditing && !allowSchemaDdlTools && <Tag icon={Lock}>Read-Only</Tag>}
        </>
      }
      facts={[
        DIALECT_DISPLAY_LABELS[dialect],
        profile && findEndpoint(profile),
        `Refreshed ${formatRelativeTime(refreshedAt, now.getTime())}`,
      ]}
      tags={
        <>
          {profile?.encryptTls && <Tag icon={Lock}>TLS</Tag>}
          {profile?.sshTunnel?.enabled && <Tag>SSH Tunnel</Tag>}
          {profile?.readOnly && <Tag>Read-Only</Tag>}
        </>
      }
    >
      <NextSteps catalog={catalog} stats={stats} />
      {showAiAssistant && (
        <Button icon={Sparkles} onClick={() => setAiDrawerOpen(true)}>
          Ask AI
        </Button>
      )}
      <IconButton
        icon={RefreshCw}
        label="Refresh database schema"
        variant="standard"
        busy={isRefreshing}
        onClick={() => void refreshCatalog(true)}
      />
    </ObjectHeader>
  )
}
