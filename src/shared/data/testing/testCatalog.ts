import type { SchemaCatalog } from '@/shared/data/schemaCatalog'

/** A catalog with nothing in it but what a test gives. */
export const catalogWith = (given: Partial<SchemaCatalog>): SchemaCatalog => ({
  connectionId: 'a',
  databaseName: 'a',
  dialect: 'tsql',
  schemas: [],
  tables: [],
  views: [],
  procedures: [],
  functions: [],
  triggers: [],
  refreshedAt: '',
  ...given,
})
