/*
 * Draws the toolbar of the visual query, from its title and canvas tools to the buttons that save,
 * run, visualize or open it as SQL. The parts read the workbench store through narrow selectors
 * and change it through its actions or editGraph. Save and run can also start from a shortcut,
 * which doesn't pass through the button and its disabled state, so their handlers make checks of
 * their own. Run, visualize and the SQL hand-off need SQL to be enabled, and the role decides
 * whether the last two are there at all.
 */
import { ChartColumn, Code, Group, LayoutGrid, Link2, Play, Plus, Save } from 'lucide-react'
import { useState } from 'react'
import { QueryNameDialog } from '@/frontend/common/QueryNameDialog'
import { SANDBOX_DIALECT_LABEL } from '@/frontend/federation/sourceLabels'
import { useRoleStore } from '@/frontend/roles/roleStore'
import { useShortcut } from '@/frontend/shell/menu/useShortcut'
import { awaitQueryChanges } from '@/frontend/state/workbench/savedQueries/queryTurns'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Button } from '@/frontend/ui/Button'
import { Tooltip } from '@/frontend/ui/overlay/Tooltip'
import { shortcutText } from '@/frontend/ui/shortcut'
import { Tag } from '@/frontend/ui/Tag'
import { TextField } from '@/frontend/ui/TextField'
import { Toolbar, ToolbarDivider, ToolbarGroup, ToolbarSpacer } from '@/frontend/ui/Toolbar'
import { countOf } from '@/shared/counts'
import { DIALECT_DISPLAY_LABELS } from '@/shared/data/sqlDialect'
import { isGroupByEnabled } from '@/shared/designer/addCanvasTable'
import { toggleGroupBy } from '@/shared/designer/graphEdits'
import { AddTablePopover } from './AddTablePopover'
import { handleAutoLayout } from './canvas/canvasStore'
import { visualizeQuery } from './handOffs'
import { editGraph, openInSqlEditor, useHasSql, useIsPaused, useWizardCatalog } from './visualQuery'

/**
 * For event handlers, which want the state at the time of the click and no new render when it
 * changes.
 */
const { getState } = useWorkbenchStore

/**
 * The two entries after the spread replace the shared labels for their dialects, so they have to
 * stay below it.
 */
const DIALECT_LABELS = {
  ...DIALECT_DISPLAY_LABELS,
  tsql: 'SQL Server (T-SQL)',
  duckdb: 'Local File (DuckDB)',
}

const QueryFacts = () => {
  const title = useWorkbenchStore((state) => state.wizardTitle)
  // A query with a connection id of its own is labelled as the sandbox, whatever its dialect; the
  // dialect's label is for those without one.
  const dialectLabel = useWorkbenchStore(({ wizardConnectionId, wizardIr }) =>
    wizardConnectionId ? SANDBOX_DIALECT_LABEL : DIALECT_LABELS[wizardIr.dialect],
  )
  // Counts are selected rather than the arrays, so an edit that leaves the number alone gives this
  // part no reason to render. Joins are mentioned only beside tables.
  const tables = useWorkbenchStore((state) => state.wizardIr.tables.length)
  const joins = useWorkbenchStore((state) => state.wizardIr.joins.length)
  return (
    <>
      <TextField
        aria-label="Query title"
        placeholder="New_Query"
        variant="inline"
        className="-ml-1.5 min-w-14 max-w-96 font-semibold text-lg tracking-tight *:field-sizing-content"
        value={title}
        onChange={getState().setWizardTitle}
      />
      <span className="flex shrink-0 @max-[1080px]:hidden">
        <Tag tone="sky">{dialectLabel}</Tag>
      </span>
      {tables > 0 && (
        <span className="ml-1 shrink-0 text-muted text-sm tabular-nums @max-6xl:hidden">
          {countOf(tables, 'table')}
          {joins > 0 && ` · ${countOf(joins, 'join')}`}
        </span>
      )}
    </>
  )
}

const CanvasTools = () => {
  // Joining takes two tables, so one alone leaves Auto-Join disabled.
  const canJoin = useWorkbenchStore((state) => state.wizardIr.tables.length > 1)
  // Worked out from the graph and not kept as a flag, so the button also follows grouping that was
  // changed somewhere else.
  const groupByEnabled = useWorkbenchStore((state) => isGroupByEnabled(state.wizardIr))
  // Of the tools here only Group By is held back by a pause.
  const isPaused = useIsPaused()
  return (
    <ToolbarGroup>
      <AddTablePopover
        trigger={
          <Button variant="soft" icon={Plus} iconWhen="tiny">
            Add Table
          </Button>
        }
      />
      <Tooltip text="Auto-Layout" side="bottom">
        <Button variant="quiet" icon={LayoutGrid} iconWhen="narrow" onClick={handleAutoLayout}>
          Auto-Layout
        </Button>
      </Tooltip>
      <Tooltip text="Detect and connect matching PK/FK columns across tables" side="bottom">
        <Button
          variant="quiet"
          icon={Link2}
          iconWhen="narrow"
          data-once
          disabled={!canJoin}
          onClick={() => getState().autoJoinWizardTables()}
        >
          Auto-Join
        </Button>
      </Tooltip>
      <Tooltip text="Group By (Σ)" side="bottom">
        <Button
          variant={groupByEnabled ? 'active' : 'quiet'}
          icon={Group}
          iconWhen="small"
          aria-pressed={groupByEnabled}
          disabled={isPaused}
          onClick={() => editGraph(toggleGroupBy)}
        >
          Group By (Σ)
        </Button>
      </Tooltip>
    </ToolbarGroup>
  )
}

const SaveButton = () => {
  const [isNaming, setIsNaming] = useState(false)
  // The query's own connection comes first and the active one stands in for it. With neither there
  // is nowhere to save to.
  const hasHome = useWorkbenchStore(
    (state) => (state.wizardConnectionId ?? state.activeConnectionId) !== null,
  )
  const hasTables = useWorkbenchStore((state) => state.wizardIr.tables.length > 0)
  const isDirty = useWorkbenchStore((state) => state.wizardDirty)
  // Used in the naming dialog's description, which needs some wording even while no catalog is
  // loaded.
  const databaseName = useWizardCatalog()?.databaseName ?? 'this connection'
  // Saves at once or asks for a name first. A query saved before keeps its entry and skips the
  // dialog; a new one with SQL opens it, and the dialog then calls the store with the name.
  const triggerSaveWizard = async () => {
    // The button is disabled in this case, but the shortcut gets here all the same.
    if (!hasHome) return
    // Waits for query changes still under way. The state is read only after that, because values
    // taken from the render could be out of date by then.
    await awaitQueryChanges()
    const { wizardSavedQueryId, wizardSql, saveWizardQuery } = getState()
    // Without SQL there is nothing to name, and the store says so.
    if (wizardSavedQueryId || !wizardSql.trim()) void saveWizardQuery()
    else setIsNaming(true)
  }
  // The shortcut doesn't look at whether there are tables, unlike the button, so a save from an
  // empty canvas does reach the code above.
  useShortcut('CmdOrCtrl+S', () => void triggerSaveWizard())
  return (
    <>
      <Tooltip text={`Save visual query (${shortcutText('CmdOrCtrl+S')})`} side="bottom">
        <Button
          icon={Save}
          iconWhen="small"
          disabled={!hasHome || !hasTables}
          onClick={() => void triggerSaveWizard()}
        >
          Save
        </Button>
      </Tooltip>
      {isDirty && hasTables && (
        <span
          role="img"
          aria-label="Unsaved changes"
          className="-mr-0.5 -ml-3 pointer-events-none relative mt-1.5 size-2 shrink-0 self-start rounded-full bg-warm ring-2 ring-surface"
        />
      )}
      {isNaming && (
        <QueryNameDialog
          title="Save Visual Query"
          description={`Saves both the visual join graph & generated SQL to ${databaseName}.`}
          placeholder="e.g. Q4_Customer_Revenue"
          queryTitle={getState().wizardTitle}
          onSave={(name) => void getState().saveWizardQuery(name)}
          onClose={() => setIsNaming(false)}
        />
      )}
    </>
  )
}

const RunButton = () => {
  const isRunning = useWorkbenchStore((state) => state.wizardRunning)
  const hasSql = useHasSql()
  // Shared by the button and the shortcut. The check on isRunning keeps a second Ctrl+Enter from
  // starting another run beside the first, and without SQL nothing happens.
  const run = () => {
    if (hasSql && !isRunning) void getState().runWizardInline()
  }
  useShortcut('CmdOrCtrl+Enter', run)
  return (
    <Button
      variant="primary"
      icon={Play}
      shortcut={isRunning ? undefined : 'CmdOrCtrl+Enter'}
      data-once
      iconWhen="cramped"
      className="@min-[520px]:min-w-27 @4xl:min-w-44 @max-4xl:[&>kbd]:hidden"
      busy={isRunning}
      disabled={!hasSql}
      onClick={run}
    >
      {isRunning ? 'Running…' : 'Run Query'}
    </Button>
  )
}

export const DesignerHeader = () => {
  // A missing capability leaves its button out altogether, whereas missing SQL only disables it.
  const { showInsights, showSqlEditor } = useRoleStore((state) => state.capabilities)
  const hasSql = useHasSql()
  return (
    <Toolbar aria-label="Visual query" className="@container shrink-0 [&_button]:@max-[520px]:px-1.5">
      <QueryFacts />
      <ToolbarSpacer />
      <CanvasTools />
      <ToolbarDivider />
      <SaveButton />
      {showInsights && (
        <Tooltip text="Run query and visualize results in Vuzuveru" side="bottom">
          <Button
            icon={ChartColumn}
            iconWhen="small"
            data-once
            disabled={!hasSql}
            onClick={() => void visualizeQuery()}
          >
            Visualize
          </Button>
        </Tooltip>
      )}
      {showSqlEditor && (
        <Tooltip text="Switch to SQL Editor on this tab" side="bottom">
          <Button icon={Code} iconWhen="tiny" disabled={!hasSql} onClick={openInSqlEditor}>
            SQL
          </Button>
        </Tooltip>
      )}
      <RunButton />
    </Toolbar>
  )
}
