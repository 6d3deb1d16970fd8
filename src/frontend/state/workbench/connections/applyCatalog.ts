import type { WorkbenchState } from '@/frontend/state/workbench/workbenchState'
import type { SchemaCatalog } from '@/shared/data/schemaCatalog'
import { findRoutine, findTable } from './findInCatalog'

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
