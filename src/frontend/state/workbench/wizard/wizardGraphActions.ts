/*
 * Changes the wizard's graph and keeps its SQL in step. New tables, sandboxes and automatic joins
 * lead to setWizardIr, which stores the graph at once and the SQL when the designer has written
 * it. A first table or a sandbox begins a new query through startWizardQuery before that.
 * wizardSqlWritten holds the promise of the latest SQL, and an older one sees from it that it has
 * been overtaken. Moving cards changes only their places, so it writes no SQL.
 */
import { showToast } from '@/frontend/shell/toasts'
import { workbench } from '@/frontend/shell/workbench'
import type { ActionGroup } from '@/frontend/state/workbench/actionGroup'
import { watchConnection } from '@/frontend/state/workbench/connections/watchConnection'
import { recordTableLibraryAccess } from '@/frontend/state/workbench/recordTableLibraryAccess'
import { findSavedQuery } from '@/frontend/state/workbench/savedQueries/findSavedQuery'
import { findSqlScope } from '@/frontend/state/workbench/sql/sqlScope'
import type { WizardActions } from '@/frontend/state/workbench/workbenchActions'
import type { WorkbenchState } from '@/frontend/state/workbench/workbenchState'
import type { SchemaCatalog } from '@/shared/data/schemaCatalog'
import { addCanvasTable, findFreePlace } from '@/shared/designer/addCanvasTable'
import { blankWizardIr } from '@/shared/designer/defaultWizardIr'
import { detectCanvasAutoJoins, type JoinProposal } from '@/shared/designer/detectCanvasAutoJoins'
import { isDrawableGraph } from '@/shared/designer/isDrawableGraph'
import { listTablesNamedIn } from '@/shared/designer/knownTables'
import type { QueryGraphIr } from '@/shared/designer/queryGraphIr'
import { makeFederationConnectionId } from '@/shared/federation/federationConnectionId'
import { confirmReplacingQuery, holdsUnsavedQuery } from './replaceWizardQuery'
import { showWizardTab, startWizardQuery, withWizardEdit } from './wizardQuery'

type GraphActions = Pick<
  WizardActions,
  'setWizardIr' | 'moveWizardTables' | 'openTableInWizard' | 'openFederationInWizard' | 'autoJoinWizardTables'
>

/**
 * These titles give way to one made from the next table, even on a canvas that already has tables.
 */
const UNTITLED = ['New_Query', 'New_Query.sql']

/**
 * Without a catalog the answer is false, so a table then counts as coming from outside.
 */
const holdsTable = (catalog: SchemaCatalog | null, fullName: string): boolean =>
  [...(catalog?.tables ?? []), ...(catalog?.views ?? [])].some((table) => table.fullName === fullName)

/** Only saved queries keep the places of their cards. In others the program places them. */
const isLayoutSaved = (state: WorkbenchState): boolean =>
  isDrawableGraph(findSavedQuery(state, state.wizardSavedQueryId)?.queryGraphIr)

/** The graph with the joins that the catalog suggests. */
const joinTables = (ir: QueryGraphIr, catalog: SchemaCatalog | null) => {
  // Joins already on the canvas are passed in and stay in front; what is found is added behind
  // them.
  const found = detectCanvasAutoJoins(catalog, ir.tables, ir.joins)
  const joins = [...ir.joins, ...found.map(({ join }) => join)]
  return { found, ir: { ...ir, joins, visualSync: 'active' } satisfies QueryGraphIr }
}

export const createWizardGraphActions: ActionGroup<GraphActions> = (set, get) => {
  // A single join is reported by its label, three as "Auto-joined 3 relationships", and none not
  // at all.
  const reportJoins = ([first, ...more]: JoinProposal[], plural = 'relationships') => {
    if (!first) return
    const found = more.length > 0 ? `${more.length + 1} ${plural}` : first.label
    showToast(`Auto-joined ${found}`, 'success')
  }

  return {
    setWizardIr: (ir, { markDirty = true } = {}) => {
      const isSameConnection = watchConnection(get)
      const { catalog } = findSqlScope({ connectionId: get().wizardConnectionId }, get())
      // listTablesNamedIn looks for tables in a text, so the names on the canvas are strung
      // together into one.
      const names = ir.tables.map(({ name }) => name).join(' ')
      // When the SQL can't be written it becomes empty, so the text of an earlier graph doesn't
      // stay beside the new one.
      const written: Promise<void> = workbench.designer
        .emitSql(ir, listTablesNamedIn(names, catalog))
        .then(
          ({ sql }) => sql,
          () => '',
        )
        .then((wizardSql) => {
          // A then callback runs after the present code has finished, so written is assigned and
          // stored by the time it is compared here.
          const isLatest = get().wizardSqlWritten === written
          if (isLatest && isSameConnection()) set({ wizardSql })
        })
      // Graph and promise go into one set, so whoever sees the new graph can also wait for its
      // SQL.
      set((state) => ({
        ...(markDirty ? withWizardEdit(state, { wizardIr: ir }) : { wizardIr: ir }),
        wizardSqlWritten: written,
      }))
      return written
    },

    moveWizardTables: (tables) =>
      set((state) => {
        const wizardIr = { ...state.wizardIr, tables }
        // A move counts as an edit only where the places are saved; elsewhere the query doesn't
        // become dirty by it.
        return isLayoutSaved(state) ? withWizardEdit(state, { wizardIr }) : { wizardIr }
      }),

    openTableInWizard: async (table, position) => {
      const { wizardConnectionId, activeConnectionId, wizardIr, wizardTitle } = get()
      const sandbox = wizardConnectionId
        ? findSqlScope({ connectionId: wizardConnectionId }, get()).catalog
        : null
      // With no connection in the wizard, sandbox is null and this is false, but then there is no
      // sandbox to leave either.
      const staysInSandbox = holdsTable(sandbox, table.fullName)
      const leavesSandbox = wizardConnectionId !== null && !staysInSandbox
      // Only leaving a sandbox throws the canvas away, so a table that joins the present canvas
      // asks nothing.
      if (leavesSandbox && holdsUnsavedQuery(get()) && !(await confirmReplacingQuery(get))) return
      if (!staysInSandbox) recordTableLibraryAccess(activeConnectionId, table)
      // The catalog in which the table lives also gives the dialect and the joins.
      const catalog = staysInSandbox ? sandbox : get().catalog
      const dialect = catalog?.dialect ?? 'sqlite'
      const base = leavesSandbox ? blankWizardIr(dialect) : wizardIr

      // Schema and name must both match, so tables of the same name in two schemas get a card
      // each.
      if (base.tables.some(({ schema, name }) => schema === table.schema && name === table.name)) {
        set({ ...showWizardTab(get), activeView: 'wizard' })
        return
      }

      // A dropped card is rounded to whole numbers and kept at 12 or more: 50.4 and -40 become 50
      // and 12.
      const place = position
        ? { x: Math.max(12, Math.round(position.x)), y: Math.max(12, Math.round(position.y)) }
        : findFreePlace(base.tables)
      const withTable = addCanvasTable({ ...base, dialect }, table, Date.now().toString(36), place)
      const { ir, found } = joinTables(withTable, catalog)
      const isFresh = base.tables.length === 0
      const title = isFresh || UNTITLED.includes(wizardTitle) ? `${table.name}_query` : wizardTitle
      if (isFresh) {
        // A first table from outside gets no connection of its own, also when the wizard has just
        // left a sandbox.
        const connectionId = staysInSandbox ? (wizardConnectionId ?? undefined) : undefined
        startWizardQuery({ title, ir, dirty: true, connectionId }, set, get)
        set({ wizardUntouched: { wizardTitle: title, wizardIr: ir } })
      } else set({ ...showWizardTab(get), activeView: 'wizard', wizardTitle: title })
      reportJoins(found)
      // A fresh query was started as dirty above, so the edit is marked only when the canvas had
      // tables before.
      await get().setWizardIr(ir, { markDirty: !isFresh })
    },

    openFederationInWizard: async (sessionId) => {
      if (holdsUnsavedQuery(get()) && !(await confirmReplacingQuery(get))) return
      const connectionId = makeFederationConnectionId(sessionId)
      const { catalog } = findSqlScope({ connectionId }, get())
      // At most two tables begin the canvas, at x 24 and 324. Without a catalog it starts empty.
      const starters = catalog?.tables.slice(0, 2) ?? []
      const now = Date.now().toString(36)
      const { ir, found } = joinTables(
        starters.reduce(
          (graph, table, index) =>
            addCanvasTable(graph, table, `${now}-${index}`, { x: 24 + 300 * index, y: 20 }),
          blankWizardIr('duckdb'),
        ),
        catalog,
      )
      const names = starters.map(({ name }) => name).join('_')
      // Cities and Customers give "Cities_Customers_join", Cities alone "Cities_federated", and no
      // table "Federated_Query".
      const title = names ? `${names}_${starters.length > 1 ? 'join' : 'federated'}` : 'Federated_Query'
      startWizardQuery({ title, ir, dirty: false, connectionId }, set, get)
      reportJoins(found, 'cross-source relationships')
      // The user has changed nothing yet, so writing the SQL must not make the query dirty.
      await get().setWizardIr(ir, { markDirty: false })
    },

    autoJoinWizardTables: () => {
      const { wizardConnectionId, wizardIr } = get()
      const { catalog } = findSqlScope({ connectionId: wizardConnectionId }, get())
      const { ir, found } = joinTables(wizardIr, catalog)
      // With nothing found the graph isn't stored, so a paused one stays paused although
      // joinTables returned it as active.
      if (found.length === 0) showToast('No new matching relationships detected between canvas tables')
      else void get().setWizardIr(ir)
      reportJoins(found)
      return found.length
    },
  }
}
