/*
 * Passes a table's page on to an SQL tab, a worksheet or the export dialog. The page, connection
 * and dialect are taken when the hand-offs are made, and the handlers then work from those values.
 * The worksheet routes meet in openWorksheet, which fills in what their snapshot leaves out.
 */
import { filterForRow } from '@/frontend/grids/filterForRow'
import { pullRows } from '@/frontend/grids/pullRows'
import { expectOpening } from '@/frontend/state/workbench/tabs/lateOpening'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { GridSnapshotPayload } from '@/frontend/worksheets/gridSnapshotPayload'
import type { RowValues } from '@/shared/data/cellValue'
import type { CatalogTable } from '@/shared/data/schemaCatalog'
import { buildSelectSql, buildSelectTopSql } from '@/shared/sql/objectSql'
import { applySqlRowLimit } from '@/shared/sql/rowLimits/applySqlRowLimit'
import { primaryKeyColumnsOf } from './edits/rowKey'
import { openTableRowsInWorksheet } from './openTableRowsInWorksheet'
import type { TablePage } from './useTablePage'

const { getState: get } = useWorkbenchStore

type HandedPage = Pick<
  TablePage,
  'result' | 'places' | 'limit' | 'sortBy' | 'total' | 'isUncounted' | 'filter'
>

/** The ways from a table's page to other views. */
export const tableHandOffs = (table: CatalogTable, page: HandedPage) => {
  const { result, places, limit, sortBy, total, isUncounted, filter } = page
  const { schema, name, fullName } = table
  const { activeConnectionId: connectionId, catalog } = get()
  // The loaded result decides first, since its SQL is reused; the catalog only counts when there
  // is no result.
  const dialect = result?.dialect ?? catalog?.dialect ?? 'sqlite'
  const { columns = [], rows = [], truncated = false } = result?.resultSets[0] ?? {}

  // A snapshot may bring its own columns and sort order, which override those of the page. The
  // total is set after the spread, so an undefined one falls back to the page's total too.
  const openWorksheet = (snapshot: Pick<GridSnapshotPayload, 'rows'> & Partial<GridSnapshotPayload>) =>
    openTableRowsInWorksheet(table, {
      columns,
      sortBy,
      ...snapshot,
      totalAvailableRows: snapshot.totalAvailableRows ?? total,
    })

  return {
    handleOpenSql: () => {
      // A limit of 0 stands for all rows, so the statement then gets no row limit.
      const starter = limit === 0 ? buildSelectSql(table, dialect) : buildSelectTopSql(table, dialect, limit)
      // The page was asked for with one row more than it holds, to tell whether others follow.
      get().createSqlTab(name, result?.sql ? applySqlRowLimit(result.sql, limit, dialect).sql : starter)
    },

    // Rows count as truncated if the result was cut or fewer are shown than the table has: 1 of 2
    // is truncated, 2 of 2 is not. A blank filter adds no shown state.
    handleOpenCurrentInWorksheet: () =>
      openWorksheet({
        rows: places.pick(rows),
        truncated: truncated || places.count < total,
        ...(filter.trim() && {
          shown: {
            sorting: [],
            columnFilters: [],
            globalFilter: filter,
            visibleColumnNames: columns.map((column) => column.name),
          },
        }),
      }),

    handleOpenSelectedRowInWorksheet: (row: RowValues) =>
      openWorksheet({
        rows: [row],
        truncated: true,
        shown: filterForRow(row, rows, columns, primaryKeyColumnsOf(table)),
        sourceLabel: `${fullName} (Selected)`,
        name: `${name} Selection`,
      }),

    handlePull10kInWorksheet: async () => {
      if (!connectionId) return
      // Called before the wait, and its function used after it: keep this order, as the pull may
      // end long after the click.
      const openLate = expectOpening()
      // Without a sort order this is false, and spreading false adds no field to the request.
      const sort = sortBy.length > 0 && { sortBy }
      const pulled = await pullRows({ connectionId, sourceKind: 'table', schema, tableName: name, ...sort })
      if (pulled) openLate(() => openWorksheet(pulled))
    },

    // The grid's sort order goes into the statement, but its filter and limit don't. The loaded
    // rows are passed along beside it.
    handleExport: () => {
      if (!connectionId) return
      // The statement of the page would give no more than the page.
      const sql = buildSelectSql(table, dialect, sortBy)
      get().openExportModal({
        connectionId,
        tableName: fullName,
        table,
        sql,
        columns,
        rows,
        totalRowCount: total,
        hasUncountedRows: isUncounted,
      })
    },
  }
}
