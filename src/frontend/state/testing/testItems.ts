/*
 * Makes small, valid records for tests of the item lists, with ids that show in the names. The
 * insights and queries belong to connection "a". The sources gather them into one set, in which
 * the sample connection is there to be left out of the local files. A test's own sources replace
 * whole fields of that set and are not merged into them.
 */
import type { ItemSources } from '@/frontend/state/items/itemLists'
import type { CatalogRoutine } from '@/shared/data/schemaCatalog'
import { catalogWith } from '@/shared/data/testing/testCatalog'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import type { SavedQuery } from '@/shared/queries/savedQuery'
import { ROLE_PRESETS } from '@/shared/roles/rolePresets'
import { profileOf, tableOf } from './testWorkbench'

/**
 * Tests of ordering pass updatedAt; elsewhere it can stay empty.
 */
export const insightOf = (id: string, updatedAt = ''): InsightRecord => ({
  id,
  schemaVersion: 1,
  connectionId: 'a',
  name: `Insight ${id}`,
  visualType: 'bar',
  source: { kind: 'sql', sql: '' },
  encoding: { y: [] },
  filters: [],
  createdAt: '',
  updatedAt,
})

export const queryOf = (id: string, name = `Query ${id}`): SavedQuery => ({
  id,
  connectionId: 'a',
  name,
  kind: 'sql',
  preferredMode: 'sql',
  sql: 'SELECT 1',
  createdAt: '',
  updatedAt: '',
})

/**
 * The schema is fixed, so the name "Rate" gives the full name "dbo.Rate".
 */
export const routineOf = (kind: CatalogRoutine['kind'], name: string): CatalogRoutine => ({
  schema: 'dbo',
  name,
  fullName: `dbo.${name}`,
  kind,
})

/** One item of most kinds, as a developer sees them. */
export const sourcesWith = (more: Partial<ItemSources> = {}): ItemSources => ({
  savedInsights: [insightOf('i')],
  savedWorksheets: [],
  worksheetDrafts: [],
  savedQueries: [queryOf('q')],
  catalog: catalogWith({
    tables: [tableOf('sales.Orders')],
    views: [{ ...tableOf('sales.Totals'), kind: 'view' }],
    functions: [routineOf('function', 'Rate')],
  }),
  connections: [
    profileOf('file'),
    { ...profileOf('sample'), isSample: true },
    { ...profileOf('server'), type: 'postgres' },
  ],
  capabilities: ROLE_PRESETS.developer.defaultCapabilities,
  ...more,
})
