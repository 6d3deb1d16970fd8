import { useFederationStore } from '@/frontend/federation/federationStore'
import { offerUndo } from '@/frontend/shell/toasts'
import { sqlScopeOf } from '@/frontend/state/workbench/sql/sqlScope'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { SchemaCatalog } from '@/shared/data/schemaCatalog'
import { findsColumn, removeTable, restoreTable } from '@/shared/designer/graphEdits'
import { findCatalogTableMatch } from '@/shared/designer/hydrateWizardIrWithCatalog'
import type { QueryGraphColumn, QueryGraphIr, QueryGraphTable } from '@/shared/designer/queryGraphIr'
import { describeUnjoinedTables } from '@/shared/designer/unjoinedTables'

/** Changes what the query says; the store then has its SQL written anew. A paused graph's SQL is left alone. */
export const editGraph = (edit: (ir: QueryGraphIr) => QueryGraphIr): void => {
  const { wizardIr, setWizardIr } = useWorkbenchStore.getState()
  const edited = edit(wizardIr)
  if (edited !== wizardIr && wizardIr.visualSync === 'active') void setWizardIr(edited)
}

/** Joins, columns and criteria go with a table, so the message offers them back. */
export const takeOutTable = ({ id, name }: QueryGraphTable): void => {
  const { wizardIr: before, wizardQueryNumber } = useWorkbenchStore.getState()
  editGraph((ir) => removeTable(ir, id))
  offerUndo(`Removed "${name}"`, () => {
    if (useWorkbenchStore.getState().wizardQueryNumber === wizardQueryNumber)
      editGraph((ir) => restoreTable(ir, before, id))
  })
}

/** The tables that the query can use: those of its sandbox, else those of the active connection. */
export const useWizardCatalog = (): SchemaCatalog | null => {
  const connectionId = useWorkbenchStore((state) => state.wizardConnectionId)
  const activeCatalog = useWorkbenchStore((state) => state.catalog)
  const federationCatalog = useFederationStore((state) => state.catalog)
  return sqlScopeOf({ connectionId }, activeCatalog, federationCatalog).catalog
}

/** The type of what a row's criteria are compared with; empty where it isn't known. */
export const useComparedType = (row: QueryGraphColumn): string => {
  const catalog = useWizardCatalog()
  return useWorkbenchStore(({ wizardIr }) => {
    if (/COUNT|SUM|AVG/.test(row.aggregate)) return ''
    // A name without a table is in one table only.
    const tables = wizardIr.tables.filter(({ id }) => id === (row.tableId ?? id))
    const columns = tables.flatMap((table) => {
      const inTable = { ...row, tableId: table.id }
      const known = findCatalogTableMatch(catalog, table)?.columns ?? []
      return known.filter(({ name }) => findsColumn(wizardIr, table, name)(inTable))
    })
    return (!columns[0]?.isUntyped && columns[0]?.dataType) || ''
  })
}

/** What the canvas has to say when tables were left unjoined. */
export const useUnjoinedTables = (): string | undefined => {
  const catalog = useWizardCatalog()
  return useWorkbenchStore(({ wizardIr }) => describeUnjoinedTables(wizardIr, catalog))
}

export const useHasSql = (): boolean => useWorkbenchStore((state) => state.wizardSql.trim() !== '')

export const useIsPaused = (): boolean => useWorkbenchStore((state) => state.wizardIr.visualSync === 'paused')

export const openInSqlEditor = (): void => void useWorkbenchStore.getState().openWizardSqlInEditor()
