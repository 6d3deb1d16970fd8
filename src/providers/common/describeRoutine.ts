import type { CatalogRoutine } from '@/shared/data/schemaCatalog'

export const describeRoutine = (
  kind: CatalogRoutine['kind'],
  schema: string,
  name: string,
  definition: string | null,
): CatalogRoutine => ({
  schema,
  name,
  fullName: `${schema}.${name}`,
  kind,
  // The server returns an empty text where the login may not read the definition.
  definition: definition || undefined,
})
