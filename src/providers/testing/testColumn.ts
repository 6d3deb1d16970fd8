/*
 * Builds a catalog column for tests: a nullable int without keys, unless the options say
 * otherwise.
 */
import type { CatalogColumn } from '@/shared/data/schemaCatalog'

export const describeTestColumn = (name: string, options: Partial<CatalogColumn> = {}): CatalogColumn => ({
  name,
  dataType: 'int',
  nullable: true,
  isPrimaryKey: false,
  isForeignKey: false,
  ordinalPosition: 1,
  ...options,
})
