/*
 * Works out the state change that puts a new catalog in place. The selected table, the selected
 * routine and the open grids are looked up in it again, so they point to its objects and not to
 * those of the old one. Selections that aren't found become null.
 */
import type { CatalogRoutine, CatalogTable, SchemaCatalog } from '@/shared/data/schemaCatalog'
import type { WorkbenchState } from './workbenchState'

/**
 * Without a table there is no name to match, so the result is undefined and the caller picks the
 * fallback.
 */
const findTable = ({ tables, views }: SchemaCatalog, table: CatalogTable | null) =>
  [...tables, ...views].find(({ fullName }) => fullName === table?.fullName)

/**
 * The kind is compared too, because routines of different kinds may share a name.
 */
const findRoutine = ({ procedures, functions, triggers }: SchemaCatalog, routine: CatalogRoutine | null) =>
  [...procedures, ...functions, ...triggers].find(
    ({ kind, fullName }) => kind === routine?.kind && fullName === routine.fullName,
  )

/** Selections and grids follow a new catalog by name. A grid whose table is gone keeps what it holds. */
export const applyCatalog = (
  catalog: SchemaCatalog,
  { selectedTable, selectedRoutine, gridTable, tableGridSessions }: WorkbenchState,
): Partial<WorkbenchState> => ({
  catalog,
  catalogLoading: false,
  selectedTable: findTable(catalog, selectedTable) ?? null,
  selectedRoutine: findRoutine(catalog, selectedRoutine) ?? null,
  gridTable: findTable(catalog, gridTable) ?? gridTable,
  tableGridSessions: Object.fromEntries(
    Object.entries(tableGridSessions).map(([name, session]) => [
      name,
      { ...session, table: findTable(catalog, session.table) ?? session.table },
    ]),
  ),
})
