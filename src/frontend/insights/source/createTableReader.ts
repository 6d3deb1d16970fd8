/*
 * Reads tables for the metrics of one run, either as rows or as summaries that the database adds
 * up. Filters that name days or numbers need care when the column holds texts: the table is first
 * read without filters, and if the rows were cut, the column's distinct texts are listed and the
 * filter is turned into the texts it keeps. Unfiltered reads and text listings are stored per
 * reader, so metrics on the same table share them.
 */
import type { CellValue } from '@/shared/data/cellValue'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { getOrMake } from '@/shared/getOrMake'
import {
  type FittedFilter,
  getRowBudget,
  makeScorecardSourceJobKey,
  type ScorecardSourceResult,
  tableNameOf,
} from '@/shared/insights/engine/scorecard/sourcePlan'
import { buildScorecardTableSql } from '@/shared/insights/engine/scorecard/tableSourceSql'
import { readSummaryRows, type TableSummary } from '@/shared/insights/engine/scorecard/tableSummary'
import { buildTableSummarySql } from '@/shared/insights/engine/scorecard/tableSummarySql'
import {
  fitDays,
  isAboutTexts,
  listKeptTexts,
  namesDayOrNumber,
} from '@/shared/insights/engine/scorecard/textFilters'
import type { ScorecardTableSource } from '@/shared/insights/scorecard/scorecardMetricSource'
import { buildInsightDataset } from '@/shared/insights/source/insightDataset'
import { type FailureTexts, readResult, runReadOnlySelect } from './runReadOnlySourceQuery'

/** Enough for each day of a century, split by a few filters. */
const SUMMARY_ROWS = 100_000

export type TableReader = ReturnType<typeof createTableReader>

/** Reads the tables that the metrics of one run need. */
export const createTableReader = (connectionId: string, dialect: SqlDialect, texts: FailureTexts) => {
  // Holds promises, so metrics that ask at the same time wait for one query. A failed answer stays
  // too and isn't tried again by this reader.
  const answers = new Map<string, ReturnType<typeof readResult>>()
  /** Metrics with different filters on the same table share its queries. */
  const readOnce = (key: string, select: Parameters<typeof readResult>[0]) =>
    getOrMake(answers, key, () => readResult(select, texts))

  const selectRows = (source: ScorecardTableSource) => ({
    connectionId,
    dialect,
    rowLimit: getRowBudget(source),
    isLimitOpen: source.maxRows === undefined,
    isTable: true,
    getSql: async (limit: number) => buildScorecardTableSql(source, dialect, limit),
  })
  const selectSummary = (source: ScorecardTableSource, summary: TableSummary) => ({
    connectionId,
    dialect,
    rowLimit: SUMMARY_ROWS,
    // The limit isn't written into this statement; SUMMARY_ROWS only caps how many rows are
    // fetched.
    getSql: async () => buildTableSummarySql(source, summary, dialect),
  })

  const summarizeTable = async (
    source: ScorecardTableSource,
    summary: TableSummary,
  ): Promise<ScorecardSourceResult> => {
    const result = await runReadOnlySelect(selectSummary(source, summary), texts)
    if (!result.ok) return result
    const { dataset } = result
    return { ok: true, dataset: { ...dataset, rows: readSummaryRows(dataset.rows, summary) } }
  }

  const listTexts = async (
    table: ScorecardTableSource,
    column: TableSummary['keys'][number],
  ): Promise<CellValue[]> => {
    // A summary with one key and nothing to measure gives one row for each distinct text, under
    // the name k0.
    const select = selectSummary(table, { days: [], keys: [column], measures: [] })
    const result = await readOnce(`${tableNameOf(table)}:${column.name}`, select)
    if (!result.ok) throw new Error(result.error)
    const { rows = [] } = result.resultSet ?? {}
    // A full answer may have been cut, so even exactly 100,000 texts are refused: a missing text
    // would silently drop its rows from the metric.
    if (rows.length >= SUMMARY_ROWS)
      throw new Error(`"${column.name}" has too many texts to filter by days or numbers`)
    return rows.map(({ k0 = null }) => k0)
  }

  /** Databases may read days and numbers differently, so the query lists the texts that a filter keeps. */
  const readTable = async (source: ScorecardTableSource): Promise<ScorecardSourceResult> => {
    const { filters = [] } = source
    if (!filters.some(namesDayOrNumber)) return runReadOnlySelect(selectRows(source), texts)

    // Without filters, the job key is the same for metrics that differ only in them, and the rows
    // show how the whole column is written, not just the part that a filter keeps.
    const table = { ...source, filters: [] }
    const first = await readOnce(makeScorecardSourceJobKey(table), selectRows(table))
    if (!first.ok) return first
    const dataset = buildInsightDataset(first.resultSet, first.run)
    if (!dataset.truncated)
      return { ok: true, dataset, filters: filters.map((filter) => fitDays(filter, dataset.rows)) }

    // The raw rows are used here because the texts in the dataset are parsed already.
    const { rows = [] } = first.resultSet ?? {}
    const fitted = await Promise.all(
      filters.map(async (filter): Promise<FittedFilter | undefined> => {
        const column = dataset.columns.find(({ name }) => name === filter.column)
        return column && isAboutTexts(filter, column, rows)
          ? listKeptTexts(filter, await listTexts(table, column))
          : { ...fitDays(filter, dataset.rows), dataType: column?.dataType }
      }),
    )
    const kept = fitted.flatMap((filter) => filter ?? [])
    // A filter whose list of kept texts is undefined matches nothing, so the metric has no rows
    // and needs no further query. A filter for days after 2031-01-01 on a column that ends in 2024
    // is such a case.
    if (kept.length < filters.length) return { ok: true, dataset: { ...dataset, rows: [], truncated: false } }
    const result = await runReadOnlySelect(selectRows({ ...source, filters: kept }), texts)
    // The fitted filters go back with the rows, in place of the ones that the source was
    // configured with.
    return result.ok ? { ...result, filters: kept } : result
  }

  return { readTable, summarizeTable }
}
