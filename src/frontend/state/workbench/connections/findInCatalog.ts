import type { CatalogRoutine, CatalogTable, SchemaCatalog } from '@/shared/data/schemaCatalog'

/** A table or view. */
export const findTable = (
  { tables, views }: SchemaCatalog,
  table: Pick<CatalogTable, 'fullName'> | null,
): CatalogTable | undefined => [...tables, ...views].find(({ fullName }) => fullName === table?.fullName)

type RoutineName = Pick<CatalogRoutine, 'kind' | 'fullName'>

/** Overloads share their name, and so may the triggers of several tables. */
const listOverloads = ({ procedures, functions, triggers }: SchemaCatalog, routine: RoutineName | null) =>
  [...procedures, ...functions, ...triggers].filter(
    ({ kind, fullName }) => kind === routine?.kind && fullName === routine.fullName,
  )

/** Its place among the routines of its name. */
export const overloadOf = (catalog: SchemaCatalog | null, routine: CatalogRoutine | null): number =>
  catalog && routine ? Math.max(0, listOverloads(catalog, routine).indexOf(routine)) : 0

export const findRoutine = (
  catalog: SchemaCatalog,
  routine: RoutineName | null,
  overload: number,
): CatalogRoutine | undefined => listOverloads(catalog, routine)[overload]
