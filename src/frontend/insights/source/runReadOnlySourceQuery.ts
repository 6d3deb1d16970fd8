import { askForParameters, type FilledStatement } from '@/frontend/common/askForParameters'
import { findKnownTable } from '@/frontend/common/knownTables'
import { getPreferredRowLimit } from '@/frontend/common/preferredRowLimit'
import { untilSourcesAreFresh } from '@/frontend/federation/freshSources'
import { workbench } from '@/frontend/shell/workbench'
import type { ResultSet } from '@/shared/data/queryResult'
import type { CatalogTable } from '@/shared/data/schemaCatalog'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { extractErrorMessage } from '@/shared/errorMessage'
import { getOrMake } from '@/shared/getOrMake'
import type { InsightSource } from '@/shared/insights/insightSource'
import { getSourceRowLimit, isLimitOpen } from '@/shared/insights/source/getSourceRowLimit'
import {
  buildInsightDataset,
  type InsightDataset,
  type SourceRun,
} from '@/shared/insights/source/insightDataset'
import { buildDialectSelectTableSql, resolveSourceSql } from '@/shared/insights/source/resolveSourceSql'
import type { Failure } from '@/shared/outcome'
import type { SavedQuery } from '@/shared/queries/savedQuery'
import { describeOpenParameters } from '@/shared/sql/parameters/describeOpenParameters'
import { followRowLimit } from '@/shared/sql/rowLimits/followRowLimit'

export type SourceQueryOutcome = { ok: true; dataset: InsightDataset } | Failure

/** The messages for failures that have none. */
export interface FailureTexts {
  blank: string
  refused: string
  failed: string
}

interface Select {
  connectionId: string
  dialect: SqlDialect
  rowLimit: number
  /** Nobody has chosen the limit, so what isn't large is read whole. */
  isLimitOpen?: boolean
  /** A table's statement has the limit in it. */
  isTable?: boolean
  /** A rejection counts as a failed run. */
  getSql: (rowLimit: number) => Promise<string>
  /** The parameter values that the statement holds already. */
  given?: string
  resultSetIndex?: number
}

interface SelectResult {
  ok: true
  /** The raw result: its texts aren't parsed yet. */
  resultSet: ResultSet | undefined
  run: SourceRun & { resolvedSql: string }
}

export const INSIGHT_TEXTS: FailureTexts = {
  blank: 'No SQL query is configured for this data source.',
  refused: 'Vuzuveru executes read-only SELECT queries only. Write or DDL statements are blocked.',
  failed: 'Failed to load dataset for Insight.',
}

/** Reads the rows of a source. Every failure is an outcome: this never rejects. */
export const runReadOnlySourceQuery = async (
  connectionId: string,
  source: InsightSource,
  dialect: SqlDialect,
): Promise<SourceQueryOutcome> => {
  const preferredLimit = getPreferredRowLimit()
  const rowLimit = getSourceRowLimit(source, preferredLimit)
  const getSql = async (limit: number) => {
    if (source.kind === 'table') return buildDialectSelectTableSql(source, dialect, limit)
    const live =
      source.kind === 'saved_query'
        ? (await listLiveQueries(connectionId)).get(source.savedQueryId)
        : undefined
    if (!live?.sql) return resolveSourceSql(source, dialect, preferredLimit)
    return live.queryGraphIr ? followRowLimit(live.sql, rowLimit, dialect) : live.sql
  }
  const given = 'given' in source ? source.given : undefined
  const resultSetIndex = source.kind === 'sql' ? source.resultSetIndex : undefined
  const select = {
    connectionId,
    dialect,
    rowLimit,
    isLimitOpen: isLimitOpen(source, preferredLimit),
    isTable: source.kind === 'table',
    getSql,
    given,
    resultSetIndex,
  }
  const outcome = await runReadOnlySelect(select, INSIGHT_TEXTS)
  if (!outcome.ok || source.kind !== 'table') return outcome
  return { ok: true, dataset: declareKeys(outcome.dataset, findKnownTable(connectionId, source.fullName)) }
}

/** A result doesn't tell which of its columns are keys of the table, or point to another one. */
const declareKeys = (dataset: InsightDataset, table: CatalogTable | undefined): InsightDataset => {
  const columns = dataset.columns.map((column) => {
    const declared = table?.columns.find(({ name }) => name === column.name)
    if (!declared) return column
    const { isPrimaryKey, isForeignKey, isIdentity } = declared
    return { ...column, isPrimaryKey, isForeignKey, isIdentity }
  })
  return { ...dataset, columns }
}

/** The user's parameter values by statement, shared by all loads of the same statement. */
const answers = new Map<string, Promise<FilledStatement | null>>()

/** Called when the user opens or refreshes something. */
export const askForParametersAgain = (): void => answers.clear()

const fillParameters = (sql: string, { connectionId, dialect }: Select): Promise<FilledStatement | null> =>
  getOrMake(answers, `${connectionId}\n${sql}`, () => askForParameters({ sql, connectionId, dialect }))

const MOST_ROWS = 100_000
const MOST_CELLS = 2_000_000

type Read = (sql: string, maxRows: number) => Promise<SelectResult | Failure>

/** Reads all rows behind a result that may have been cut, if they are known to be few enough. */
const readWhole = async (
  { connectionId, rowLimit, isLimitOpen, isTable, getSql }: Select,
  { resultSet, run }: SelectResult,
  read: Read,
): Promise<SelectResult | Failure | undefined> => {
  const { rows = [], columns = [], truncated, totalRowCountEstimate = Infinity } = resultSet ?? {}
  if (!isLimitOpen || rows.length < rowLimit) return undefined
  const most = Math.min(MOST_ROWS, Math.floor(MOST_CELLS / columns.length))
  if (!isTable)
    return truncated && totalRowCountEstimate <= most ? read(run.resolvedSql, most + 1) : undefined
  const counting = `SELECT COUNT(*) AS n FROM (${await getSql(most + 1)}) counted`
  const { resultSets } = await workbench.query.read({ connectionId, sql: counting, maxRows: 1 })
  const [count = most + 1] = Object.values(resultSets[0]?.rows[0] ?? {}).map(Number)
  return count <= most ? read(await getSql(0), most + 1) : undefined
}

/** Runs a statement once it is known to change nothing. */
export const readResult = async (select: Select, texts: FailureTexts): Promise<SelectResult | Failure> => {
  const { connectionId, dialect, rowLimit, getSql } = select
  try {
    const written = (await getSql(rowLimit)).trim()
    if (!written) return fail(texts.blank)
    const missing = describeOpenParameters(written, dialect)
    const filled = missing ? await fillParameters(written, select) : { sql: written, given: select.given }
    if (!filled) return fail(missing ?? texts.failed)
    const { sql, given } = filled
    const refusal = await findRefusal(sql, select, texts.refused)
    if (refusal) return fail(refusal)

    const read: Read = async (sql, maxRows) => {
      const { resultSetIndex } = select
      const answer = await workbench.query.read({ connectionId, sql, resultSetIndex, maxRows })
      const { error, resultSets, executionTimeMs } = answer
      if (error) return fail(error)
      const [resultSet] = resultSets
      // Unless the statement has the limit in it, the source tells whether there are more rows.
      const isWhole = !select.isTable && resultSet?.truncated === false
      const run = { rowLimit: isWhole ? 0 : maxRows, executionTimeMs, resolvedSql: sql, given }
      return { ok: true, resultSet, run }
    }
    await untilSourcesAreFresh(connectionId)
    const first = await read(sql, rowLimit)
    if (!first.ok) return first
    // Long texts may make all rows too much to read.
    const whole = await readWhole(select, first, read).catch(() => undefined)
    return whole?.ok ? whole : first
  } catch (error) {
    return fail(extractErrorMessage(error) || texts.failed)
  }
}

export const runReadOnlySelect = async (select: Select, texts: FailureTexts): Promise<SourceQueryOutcome> => {
  const result = await readResult(select, texts)
  return result.ok ? { ok: true, dataset: buildInsightDataset(result.resultSet, result.run) } : result
}

const fail = (error: string): Failure => ({ ok: false, error })

/** The saved queries as they are now, by id. For a missing or blank one, the caller has a snapshot. */
export const listLiveQueries = async (connectionId: string): Promise<Map<string, SavedQuery>> => {
  const queries = await workbench.savedQueries.list(connectionId).catch(() => [])
  return new Map(queries.map((query) => [query.id, { ...query, sql: query.sql.trim() }]))
}

const findRefusal = async (
  sql: string,
  { dialect, connectionId }: Select,
  fallback: string,
): Promise<string | null> => {
  try {
    const check = await workbench.insights.validateReadOnlySql(sql, dialect, connectionId)
    return check.ok ? null : check.reason || fallback
  } catch (error) {
    const message = extractErrorMessage(error)
    return message ? `Read-only validation failed: ${message}` : 'Unable to validate read-only SQL safety.'
  }
}
