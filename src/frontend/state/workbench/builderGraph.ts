/*
 * Changes the query graph on the visual canvas and keeps its SQL in step. Adding a table, opening
 * a federation session and auto-joining all build a new graph, let detectCanvasAutoJoins propose
 * joins, and hand the result to setWizardIr, which has the back end write the SQL. The canvas
 * works either on the active connection or, when wizardConnectionId is set, on the catalog of the
 * federation store. A tab for the query has to be shown or started before setWizardIr runs.
 */
import { useFederationStore } from '@/frontend/federation/federationStore'
import { workbench } from '@/frontend/shell/workbench'
import type { CatalogTable, SchemaCatalog } from '@/shared/data/schemaCatalog'
import { blankWizardIr } from '@/shared/designer/defaultWizardIr'
import { detectCanvasAutoJoins, type JoinProposal } from '@/shared/designer/detectCanvasAutoJoins'
import { makeCanvasCard } from '@/shared/designer/makeCanvasCard'
import type { QueryGraphIr } from '@/shared/designer/queryGraphIr'
import { makeFederationConnectionId } from '@/shared/federation/federationConnectionId'
import type { ActionGroup } from './actionGroup'
import { showBuilderTab, startBuilderQuery } from './builderQuery'
import { recordTableLibraryAccess } from './recordTableLibraryAccess'
import type { WizardActions } from './workbenchActions'

type GraphActions = Pick<
  WizardActions,
  'setWizardIr' | 'moveWizardTables' | 'openTableInWizard' | 'openFederationInWizard' | 'autoJoinWizardTables'
>

/**
 * A query with one of these titles is renamed after the next table added to it.
 */
const UNTITLED = ['New_Query', 'New_Query.sql']

const holdsTable = (catalog: SchemaCatalog | null, fullName: string): boolean =>
  [...(catalog?.tables ?? []), ...(catalog?.views ?? [])].some((table) => table.fullName === fullName)

/**
 * Adds the proposed joins after the existing ones and sets the visual sync to active, even when
 * there are no proposals.
 */
const withJoins = (ir: QueryGraphIr, proposals: JoinProposal[]): QueryGraphIr => ({
  ...ir,
  joins: [...ir.joins, ...proposals.map(({ join }) => join)],
  visualSync: 'active',
})

export const createBuilderGraphActions: ActionGroup<GraphActions> = (set, get) => {
  // One join is reported by its label, three as "Auto-joined 3 relationships". Without proposals
  // no toast appears.
  const reportJoins = ([first, ...more]: JoinProposal[], plural = 'relationships') => {
    if (!first) return
    const found = more.length > 0 ? `${more.length + 1} ${plural}` : first.label
    get().showToast(`Auto-joined ${found}`, 'success')
  }

  return {
    setWizardIr: (ir) => {
      const { connectionEpoch } = get()
      // A failed request is turned into a fallback text, so callers can await this promise without
      // catching anything.
      const written: Promise<void> = workbench.designer
        .emitSql(ir)
        .then(
          ({ sql }) => sql,
          () => '',
        )
        .then((wizardSql) => {
          // Replies may arrive out of order. Only the promise stored last may write its SQL, and
          // only while the connection epoch is the one it started with.
          const isLatest = get().wizardSqlWritten === written
          if (isLatest && get().connectionEpoch === connectionEpoch) set({ wizardSql })
        })
      // The graph is shown at once and the SQL follows. The promise is stored so that others can
      // wait for it and so that the check above can recognise it.
      set({ wizardIr: ir, wizardDirty: true, wizardSqlWritten: written })
      return written
    },

    // Only the cards are replaced; no SQL is requested and the dirty flag stays as it is.
    moveWizardTables: (tables) => set(({ wizardIr }) => ({ wizardIr: { ...wizardIr, tables } })),

    openTableInWizard: async (table: CatalogTable, position) => {
      const { wizardConnectionId, activeConnectionId, wizardIr, wizardTitle, wizardDirty } = get()
      const sandbox = wizardConnectionId ? useFederationStore.getState().catalog : null
      // On a federated canvas, a table of the federation catalog joins the query there. Another
      // table belongs to the active connection and starts from a blank graph.
      const staysInSandbox = holdsTable(sandbox, table.fullName)
      if (!staysInSandbox) recordTableLibraryAccess(activeConnectionId, table)
      const catalog = staysInSandbox ? sandbox : get().catalog
      const dialect = catalog?.dialect ?? 'sqlite'
      const base = wizardConnectionId && !staysInSandbox ? blankWizardIr(dialect) : wizardIr

      // A table is on the canvas only once. Opening it again just brings the builder to the front.
      if (base.tables.some(({ schema, name }) => schema === table.schema && name === table.name)) {
        const label = { title: wizardTitle || 'Brackwell', dirty: wizardDirty }
        set({ ...showBuilderTab(label, get), activeView: 'wizard' })
        return
      }

      const id = `tbl-${table.name.toLowerCase()}-${Date.now().toString(36)}`
      // A dropped card is rounded and kept at least 12 from the edges, so x = -5.4 becomes 12.
      // Without a position cards line up in a row: the third gets x = 24 + 280 * 2 = 584.
      const place = {
        x: position ? Math.max(12, Math.round(position.x)) : 24 + 280 * base.tables.length,
        y: position ? Math.max(12, Math.round(position.y)) : 20,
      }
      // The cards already there are passed along, so the new one can be made with regard to them.
      const { card, columns } = makeCanvasCard(table, id, place, base.tables)
      const tables = [...base.tables, card]
      const proposals = detectCanvasAutoJoins(catalog, tables, base.joins)
      const ir = withJoins({ ...base, dialect, tables, columns: [...base.columns, ...columns] }, proposals)

      // An empty graph begins a new query, titled "Orders_query" for a table named Orders.
      // Otherwise the current query goes on.
      if (base.tables.length === 0) {
        const connectionId = staysInSandbox ? wizardConnectionId : null
        startBuilderQuery(
          {
            title: `${table.name}_query`,
            ir,
            sql: '',
            savedQueryId: null,
            sourceSqlTabId: null,
            connectionId,
            dirty: true,
          },
          set,
          get,
        )
      } else {
        const title = UNTITLED.includes(wizardTitle) ? `${table.name}_query` : wizardTitle
        set({ ...showBuilderTab({ title, dirty: true }, get), activeView: 'wizard', wizardTitle: title })
      }
      reportJoins(proposals)
      await get().setWizardIr(ir)
    },

    openFederationInWizard: async (sessionId) => {
      const { catalog } = useFederationStore.getState()
      const now = Date.now().toString(36)
      let ir = blankWizardIr('duckdb')
      // At most the first two tables are placed, at x = 24 and x = 324. They share one timestamp,
      // so the index keeps their ids apart.
      for (const [index, table] of (catalog?.tables ?? []).slice(0, 2).entries()) {
        const id = `tbl-${table.name.toLowerCase()}-${now}-${index}`
        const { card, columns } = makeCanvasCard(table, id, { x: 24 + 300 * index, y: 20 }, ir.tables)
        ir = { ...ir, tables: [...ir.tables, card], columns: [...ir.columns, ...columns] }
      }
      const proposals = detectCanvasAutoJoins(catalog, ir.tables, [])
      ir = withJoins(ir, proposals)
      const [first, second] = ir.tables
      const joinedTitle = second ? `${first?.name}_${second.name}_join` : `${first?.name}_federated`
      startBuilderQuery(
        {
          title: first ? joinedTitle : 'Federated_Query',
          ir,
          sql: '',
          savedQueryId: null,
          sourceSqlTabId: null,
          connectionId: makeFederationConnectionId(sessionId),
          dirty: true,
        },
        set,
        get,
      )
      set({ wizardInlineResult: null })
      reportJoins(proposals, 'cross-source relationships')
      await get().setWizardIr(ir)
    },

    autoJoinWizardTables: () => {
      const { wizardConnectionId, wizardIr } = get()
      // Joins must be sought in the catalog the cards came from.
      const catalog = wizardConnectionId ? useFederationStore.getState().catalog : get().catalog
      const proposals = detectCanvasAutoJoins(catalog, wizardIr.tables, wizardIr.joins)
      if (proposals.length === 0) {
        get().showToast('No new matching relationships detected between canvas tables')
        return 0
      }
      void get().setWizardIr(withJoins(wizardIr, proposals))
      reportJoins(proposals)
      return proposals.length
    },
  }
}
