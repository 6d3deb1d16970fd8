import {
  type CatalogRoutine,
  type CatalogTable,
  getRoutineKey,
  type SchemaCatalog,
} from '@/shared/data/schemaCatalog'

/** A table or view. */
export const findTable = (
  { tables, views }: SchemaCatalog,
  table: Pick<CatalogTable, 'fullName'> | null,
): CatalogTable | undefined => [...tables, ...views].find(({ fullName }) => fullName === table?.fullName)

/** A procedure and a function may share their key. */
export const findRoutine = (
  catalog: SchemaCatalog,
  kind: CatalogRoutine['kind'],
  key: string,
): CatalogRoutine | undefined => catalog[`${kind}s`].find((routine) => getRoutineKey(routine) === key)
