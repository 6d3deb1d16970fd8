/*
 * Holds the wording for each kind of object and decides whether a data source can create it.
 * Titles and menu labels come from one record, so they can't drift apart. The support check
 * answers with a reason whenever it refuses, ready to be shown.
 */
import type { SqlDialect } from '@/shared/data/sqlDialect'
import type { CreatableObjectKind } from './creatableObjectKind'

const TITLES: Record<CreatableObjectKind, string> = {
  table: 'New Table',
  view: 'New View',
  procedure: 'New Stored Procedure',
  function: 'New Function',
  trigger: 'New Trigger',
}

export const getCreatableObjectTabTitle = (kind: CreatableObjectKind): string => TITLES[kind]

/** The menu label of a kind. */
export const getCreatableObjectLabel = (kind: CreatableObjectKind): string => `${TITLES[kind]}…`

/**
 * Checking `supported` narrows the type, so a reason can only be read from a refusal.
 */
type CreatableObjectSupport = { supported: true } | { supported: false; reason: string }

const refuse = (reason: string): CreatableObjectSupport => ({ supported: false, reason })

/** DuckDB speaks for local files and federation sessions, which are read-only throughout. */
export const supportsCreatableObjectKind = (
  dialect: SqlDialect,
  kind: CreatableObjectKind,
  isReadOnly = false,
): CreatableObjectSupport => {
  // This comes before the checks by kind, so a read-only SQLite source asked for a function
  // reports that it is read-only, not that SQLite lacks functions.
  if (isReadOnly || dialect === 'duckdb') return refuse('This data source is read-only')
  if (dialect === 'sqlite' && kind === 'procedure') return refuse('SQLite does not support stored procedures')
  if (dialect === 'sqlite' && kind === 'function') {
    return refuse('SQLite does not support SQL functions via DDL')
  }
  return { supported: true }
}
