import { findUnindexedFkColumns } from '@/frontend/schema/table/findUnindexedFkColumns'
import type { CatalogTable, SchemaCatalog } from '@/shared/data/schemaCatalog'

export interface SchemaHealthFinding {
  id: 'missing_pk' | 'unindexed_fk' | 'empty_tables' | 'wide_tables'
  label: string
  severity: 'amber' | 'muted'
  /** In catalog order; never empty. */
  tables: CatalogTable[]
}

const WIDE_TABLE_COLUMNS = 25

/** What is worth a look, the graver things first. */
export const findHealthFindings = ({ tables, dialect }: SchemaCatalog): SchemaHealthFinding[] => {
  // A source that reports no indexes at all may well have some.
  const knowsIndexes = tables.some(({ indexes }) => indexes.length > 0)
  const findings: SchemaHealthFinding[] = [
    {
      id: 'missing_pk',
      label: 'Missing Primary Key',
      severity: 'amber',
      tables: tables.filter(
        ({ columns }) =>
          // The keys of files aren't read.
          dialect !== 'duckdb' && columns.length > 0 && !columns.some(({ isPrimaryKey }) => isPrimaryKey),
      ),
    },
    {
      id: 'unindexed_fk',
      label: 'Unindexed Foreign Keys',
      severity: 'amber',
      tables: knowsIndexes ? tables.filter((table) => findUnindexedFkColumns(table).length > 0) : [],
    },
    {
      id: 'empty_tables',
      label: 'Empty Tables (0 rows)',
      severity: 'muted',
      tables: tables.filter(({ rowCountEstimate }) => rowCountEstimate === 0),
    },
    {
      id: 'wide_tables',
      label: `Wide Tables (${WIDE_TABLE_COLUMNS}+ cols)`,
      severity: 'muted',
      tables: tables.filter(({ columns }) => columns.length >= WIDE_TABLE_COLUMNS),
    },
  ]
  return findings.filter((finding) => finding.tables.length > 0)
}
