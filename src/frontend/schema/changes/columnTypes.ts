/*
 * Supplies the data types offered for a new column, by dialect, and the marker for a type written
 * by hand. Each list is typed as having at least one entry, so its first can serve as the default
 * without a check.
 */
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { isSchemaDdlSupportedDialect, type SchemaDdlDialect } from '@/shared/sql/ddl/ddlTarget'

/** The first is chosen to begin with. */
const DDL_COLUMN_TYPE_PRESETS: Record<SchemaDdlDialect, readonly [string, ...string[]]> = {
  sqlite: ['TEXT', 'INTEGER', 'REAL', 'NUMERIC', 'BLOB'],
  tsql: [
    'NVARCHAR(255)',
    'VARCHAR(255)',
    'INT',
    'BIGINT',
    'DECIMAL(12, 2)',
    'BIT',
    'DATETIME2',
    'DATE',
    'UNIQUEIDENTIFIER',
  ],
  postgres: [
    'VARCHAR(255)',
    'TEXT',
    'INTEGER',
    'BIGINT',
    'NUMERIC(12, 2)',
    'BOOLEAN',
    'TIMESTAMPTZ',
    'DATE',
    'UUID',
    'JSONB',
  ],
  mysql: [
    'VARCHAR(255)',
    'TEXT',
    'INT',
    'BIGINT',
    'DECIMAL(12, 2)',
    'TINYINT(1)',
    'DATETIME',
    'TIMESTAMP',
    'DATE',
    'JSON',
  ],
  oracle: [
    'VARCHAR2(255)',
    'NVARCHAR2(255)',
    'NUMBER(10)',
    'NUMBER(12, 2)',
    'DATE',
    'TIMESTAMP',
    'CLOB',
    'CHAR(1)',
  ],
}

/** Stands in the list for a type that the user writes. */
export const CUSTOM_TYPE_SENTINEL = '__custom__'

/**
 * A dialect without a list of its own, such as DuckDB, gets the SQLite one, so its first type is
 * TEXT.
 */
export const getColumnTypePresets = (dialect: SqlDialect): readonly [string, ...string[]] =>
  DDL_COLUMN_TYPE_PRESETS[isSchemaDdlSupportedDialect(dialect) ? dialect : 'sqlite']
