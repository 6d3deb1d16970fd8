/*
 * Builds two texts for the library header: the subtitle that sums up the shown category, and the
 * SQL that a new query tab starts with. Both accept a null catalog and fall back to something
 * simpler.
 */
import { formatLibraryCount } from '@/frontend/library/items/itemFigures'
import type { ShownCategory } from '@/frontend/library/pipeline/useCategory'
import { countOf, plural } from '@/shared/counts'
import type { SchemaCatalog } from '@/shared/data/schemaCatalog'
import { DIALECT_DISPLAY_LABELS } from '@/shared/data/sqlDialect'
import { getLibraryUnit, isSchemaObjectCategory } from '@/shared/library/libraryCategoryMeta'
import { buildSelectSql } from '@/shared/sql/objectSql'

export const getHeaderSubtitle = (
  { category, items, groups, prefs }: ShownCategory,
  catalog: SchemaCatalog | null,
): string => {
  const count = items.length
  const unit = getLibraryUnit(category, count)
  if (category === 'favorites') return `${count} starred ${plural(count, 'item')} · Uncapped`
  // The number of schemas appears from two up. Without a catalog, schema categories fall through
  // to the plain wording below.
  if (catalog && isSchemaObjectCategory(category)) {
    const schemas = catalog.schemas.length > 1 ? ` · ${catalog.schemas.length} schemas` : ''
    return `${formatLibraryCount(count)} ${unit}${schemas} · ${DIALECT_DISPLAY_LABELS[catalog.dialect]}`
  }
  // Custom grouping with no groups yet ends at the last line, with just the count and unit.
  if (prefs.groupingMode === 'custom' && groups.length > 0)
    return `${count} ${unit} · ${countOf(groups.length, 'group')}`
  return prefs.groupingMode === 'smart' ? `${count} ${unit} · Smart grouped` : `${count} ${unit}`
}

export const buildStarterSql = (catalog: SchemaCatalog | null): string => {
  const table = catalog?.tables[0]
  // Covers a missing catalog as well as one without tables, so the tab still opens with a
  // statement that runs.
  if (!table) return 'SELECT 1;'
  // A line break in the name would end the comment, and what follows would run.
  const name = catalog.databaseName.replace(/\s+/g, ' ') || 'Query'
  return `-- ${name}\n${buildSelectSql(table, catalog.dialect)}`
}
