import type { CatalogRoutine, CatalogTable, SchemaCatalog } from '@/shared/data/schemaCatalog'

/** A table or view. */
export const findTable = (
  { tables, views }: SchemaCatalog,
  table: Pick<CatalogTable, 'fullName'> | null,
): CatalogTable | undefined => [...tables, ...views].find(({ fullName }) => fullName === table?.fullName)

export const findRoutine = (
  { procedures, functions, triggers }: SchemaCatalog,
  routine: Pick<CatalogRoutine, 'kind' | 'fullName'> | null,
): CatalogRoutine | undefined =>
  [...procedures, ...functions, ...triggers].find(
    ({ kind, fullName }) => kind === routine?.kind && fullName === routine.fullName,
  )
