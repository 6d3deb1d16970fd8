/*
 * Draws the overview's table panels: the largest tables, the most connected ones, a plain list to
 * browse, and the routines. Rankings arrive computed in `stats`, while the browsing and routine
 * panels cut their rows from the catalog themselves. Rows share a few handler makers that act on
 * the workbench store at the click: `inspect` selects a table, `browse` opens its rows. Buttons
 * for the wizard and for insights appear only where the user's capabilities include them.
 */
import { FileCode, Network, Table2 } from 'lucide-react'
import { useCapabilities } from '@/frontend/roles/roleStore'
import { openTableAsInsight } from '@/frontend/state/workbench/handOffs/openTableAsInsight'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { type CatalogTable, getRoutineLabel, type SchemaCatalog } from '@/shared/data/schemaCatalog'
import { DEFAULT_ROW_LIMIT } from '@/shared/sql/rowLimits/rowLimit'
import type { DatabaseOverviewStats } from './computeDatabaseOverviewStats'
import { formatCompactNumber } from './formatFigures'
import { FigurePill, OverviewList, OverviewRow, OverviewSection, RowButton } from './OverviewSection'

const { getState: get } = useWorkbenchStore

/**
 * Takes the table first and returns the click handler, so it can be passed straight to `onOpen` or
 * `onClick`. Views go through it as well, since they have the same type.
 */
const inspect = (table: CatalogTable) => () => get().selectTable(table, false)
/**
 * Without a `limit`, undefined is passed on and the choice is left to `openTableGrid`.
 */
const browse = (table: CatalogTable, limit?: number) => () => void get().openTableGrid(table, limit)
/**
 * Also used for tables whose row count is unknown, where it takes the place of the rows.
 */
const countColumns = ({ columns }: CatalogTable) => `${columns.length} cols`

const SchemaButton = ({ table }: { table: CatalogTable }) => (
  <RowButton of={table.fullName} onClick={inspect(table)}>
    Schema
  </RowButton>
)

/**
 * Yields false without the capability, which React draws as nothing, so callers need no check of
 * their own. The hook runs before the `&&` and thus on each render.
 */
const WizardButton = ({ table, label = 'Wizard' }: { table: CatalogTable; label?: string }) =>
  useCapabilities().showBrackwell && (
    <RowButton of={table.fullName} onClick={() => void get().openTableInWizard(table)}>
      {label}
    </RowButton>
  )

interface LargestTablesSectionProps {
  stats: DatabaseOverviewStats
  /** For those who look after the structure. */
  showSchemaBtn?: boolean
}

/**
 * The bar's width is `ratio` as a percentage: 0.5 gives 50%, and the shortest, 0.04, gives 4%.
 * "Top 5,000" is fixed text, while the limit itself comes from `DEFAULT_ROW_LIMIT`, so a change to
 * that constant calls for a look at the label.
 */
export const LargestTablesSection = ({ stats, showSchemaBtn }: LargestTablesSectionProps) => {
  // Without a single row estimate the ranking goes by columns, and the title has to say so. With
  // some estimates, a table that lacks one has null `rows` and shows its column count in the bold
  // line instead.
  const { largestTables, tableCount, hasRowEstimates } = stats
  return (
    <OverviewSection
      icon={Table2}
      title={hasRowEstimates ? 'Largest Tables' : 'Tables by Columns'}
      note={`Top ${largestTables.length} of ${tableCount}`}
      viewAll={tableCount > 0 && 'tables'}
    >
      <OverviewList empty="No tables found in this database.">
        {largestTables.map(({ table, rows, ratio }) => (
          <OverviewRow
            key={table.fullName}
            name={table.fullName}
            onOpen={inspect(table)}
            detail={
              <div className="mt-1 mb-0.5 h-1 overflow-hidden rounded-full bg-track">
                <div
                  className="h-full rounded-full bg-accent"
                  style={{ width: `${Math.round(ratio * 100)}%` }}
                />
              </div>
            }
          >
            <div className="mr-2 min-w-22 text-right tabular-nums">
              <div className="font-semibold">
                {rows === null ? countColumns(table) : `${formatCompactNumber(rows)} rows`}
              </div>
              <div className="text-muted text-xs">
                {countColumns(table)}
                {showSchemaBtn && ` · ${table.indexes.length} idx`}
              </div>
            </div>
            {showSchemaBtn && <SchemaButton table={table} />}
            <RowButton of={table.fullName} onClick={browse(table, DEFAULT_ROW_LIMIT)}>
              Top 5,000
            </RowButton>
            <WizardButton table={table} />
          </OverviewRow>
        ))}
      </OverviewList>
    </OverviewSection>
  )
}

interface EntityHubsSectionProps {
  stats: DatabaseOverviewStats
  /**
   * Affects the hubs alone; the widest tables that replace them never get a Schema button.
   */
  showSchemaJump?: boolean
}

/** Where no table refers to another, the widest ones stand in. */
export const EntityHubsSection = ({
  stats: { entityHubs, widestTables },
  showSchemaJump,
}: EntityHubsSectionProps) =>
  entityHubs.length > 0 ? (
    <OverviewSection icon={Network} title="Core Entity Hubs" note="Most connected">
      <OverviewList>
        {entityHubs.map(({ table, incoming, outgoing }) => (
          <OverviewRow key={table.fullName} name={table.fullName} onOpen={inspect(table)}>
            <FigurePill tone="sky">{`${incoming} in · ${outgoing} out`}</FigurePill>
            {showSchemaJump && <SchemaButton table={table} />}
            <WizardButton table={table} label="Join" />
          </OverviewRow>
        ))}
      </OverviewList>
    </OverviewSection>
  ) : (
    <OverviewSection icon={Network} title="Widest Tables" note="By column count">
      <OverviewList empty="No tables available.">
        {widestTables.map((table) => (
          <OverviewRow key={table.fullName} name={table.fullName} onOpen={inspect(table)}>
            <FigurePill>{countColumns(table)}</FigurePill>
            <WizardButton table={table} />
          </OverviewRow>
        ))}
      </OverviewList>
    </OverviewSection>
  )

const MOST_DATASETS = 8

/**
 * Only an undefined estimate falls back to fields, so a table known to have 0 rows is still
 * described by records. A view of 12 columns without an estimate reads "12 fields · View".
 */
const describeDataset = ({ rowCountEstimate: rows, columns, kind }: CatalogTable) =>
  (rows === undefined ? `${columns.length} fields` : `${formatCompactNumber(rows)} records`) +
  (kind === 'view' ? ' · View' : '')

/**
 * A click on a row opens its data here, not its structure as in the panels above. Rows show the
 * bare name but are keyed by `fullName`, because two schemas may hold tables of the same name.
 */
export const BrowseTablesSection = ({ catalog: { tables, views } }: { catalog: SchemaCatalog }) => {
  const { showInsights } = useCapabilities()
  // Tables come first, so views only fill what they leave: 6 tables and 4 views give 6 and 2, and
  // from 8 tables on no view is shown.
  const datasets = [...tables, ...views].slice(0, MOST_DATASETS)
  return (
    <OverviewSection
      icon={Table2}
      title="Browse Data Tables"
      note="Click a table to view data"
      viewAll={datasets.length > 0 && 'tables'}
    >
      <OverviewList empty="No tables or views found in this database.">
        {datasets.map((table) => (
          <OverviewRow
            key={table.fullName}
            name={table.name}
            detail={describeDataset(table)}
            onOpen={browse(table)}
          >
            {showInsights && (
              <RowButton of={table.name} onClick={() => openTableAsInsight(table)}>
                Visualize
              </RowButton>
            )}
            <WizardButton table={table} />
          </OverviewRow>
        ))}
      </OverviewList>
    </OverviewSection>
  )
}

/**
 * Limits the views as well, when they stand in for the routines.
 */
const MOST_ROUTINES = 5
/**
 * Indexed by a routine's `kind`, so a new kind needs its label here.
 */
const ROUTINE_KINDS = { procedure: 'Procedure', function: 'Function', trigger: 'Trigger' }

/** The first routines; without any, the first views. */
export const ProgrammabilitySection = ({ catalog }: { catalog: SchemaCatalog }) => {
  // The note counts all four lists in full. "View all" leads to the first that isn't empty, in the
  // order procedures, functions, triggers, views, and is left out when all are empty. Those names
  // serve both as keys of the catalog and as targets, so they must be valid as either.
  const { views, procedures, functions, triggers } = catalog
  // Procedures take the places first, then functions, then triggers: 3, 1 and 4 of them give 3, 1
  // and 1 rows. The row key joins kind and label, since a procedure and a function may be labelled
  // alike.
  const routines = [...procedures, ...functions, ...triggers].slice(0, MOST_ROUTINES)
  return (
    <OverviewSection
      icon={FileCode}
      title="Programmability"
      note={`${views.length}V · ${procedures.length}P · ${functions.length}F · ${triggers.length}T`}
      viewAll={(['procedures', 'functions', 'triggers', 'views'] as const).find(
        (kind) => catalog[kind].length > 0,
      )}
    >
      <OverviewList empty="No views, procedures, functions, or triggers reported.">
        {routines.length > 0
          ? routines.map((routine) => (
              <OverviewRow
                key={`${routine.kind} ${getRoutineLabel(routine)}`}
                name={getRoutineLabel(routine)}
                isCode
                onOpen={() => get().selectRoutine(routine)}
              >
                <FigurePill>{ROUTINE_KINDS[routine.kind]}</FigurePill>
              </OverviewRow>
            ))
          : views.slice(0, MOST_ROUTINES).map((view) => (
              <OverviewRow key={view.fullName} name={view.fullName} isCode onOpen={inspect(view)}>
                <FigurePill>View</FigurePill>
              </OverviewRow>
            ))}
      </OverviewList>
    </OverviewSection>
  )
}
