import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import type { CatalogRoutine, CatalogTable, SchemaCatalog } from '@/shared/data/schemaCatalog'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { writeInPieces } from '@/shared/writtenJson'

interface CatalogParts {
  /** The schema of every object that counts as content, with repeats and in any order. */
  schemas: string[]
  tables: CatalogTable[]
  routines: CatalogRoutine[]
}

type NamedDatabase = Pick<ConnectionProfile, 'id' | 'name' | 'database'>

/** What the window calls the database: a file has the name that the user gave to its connection. */
export const nameDatabase = ({ database, name }: NamedDatabase): string => database || name

/** Sorts what a server told into the lists of its catalog. */
export const assembleCatalog = (
  profile: NamedDatabase,
  dialect: SqlDialect,
  { schemas, tables, routines }: CatalogParts,
): SchemaCatalog => ({
  connectionId: profile.id,
  databaseName: nameDatabase(profile),
  dialect,
  schemas: [...new Set(schemas)].sort(),
  tables: writeInPieces(tables.filter(({ kind }) => kind === 'table')),
  views: writeInPieces(tables.filter(({ kind }) => kind === 'view')),
  procedures: routines.filter(({ kind }) => kind === 'procedure'),
  functions: routines.filter(({ kind }) => kind === 'function'),
  triggers: routines.filter(({ kind }) => kind === 'trigger'),
  refreshedAt: new Date().toISOString(),
})
