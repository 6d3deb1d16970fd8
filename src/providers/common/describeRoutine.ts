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
  // Empty where the login may not read it.
  definition: definition || undefined,
})
