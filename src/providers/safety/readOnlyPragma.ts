import type { ReadOnlyCheck } from '@/shared/data/readOnlyCheck'

/** These only report, whatever argument they get. */
const READ_ONLY_PRAGMA_FUNCTIONS = new Set([
  'table_info',
  'table_xinfo',
  'table_list',
  'index_list',
  'index_info',
  'index_xinfo',
  'foreign_key_list',
  'foreign_key_check',
  'database_list',
  'pragma_list',
  'compile_options',
  'collation_list',
  'function_list',
  'module_list',
  'integrity_check',
  'quick_check',
])

/** These write even without a value. */
const MUTATING_PRAGMA_NAMES = new Set([
  'optimize',
  'wal_checkpoint',
  'shrink_memory',
  'incremental_vacuum',
  'writable_schema',
])

const PRAGMA = /^PRAGMA\s+(?:[a-z_]\w*\s*\.\s*)?([a-z_]\w*)\s*(\(.*\))?$/is

/** A PRAGMA reads a setting, or reports on a table; with a value it would change the setting. */
export const validatePragmaStatement = (strippedStatement: string): ReadOnlyCheck => {
  if (strippedStatement.includes('=')) {
    return {
      ok: false,
      reason: 'Write PRAGMA assignments are not permitted in Vuzuveru (read-only queries only).',
    }
  }
  const [, name, argument] = PRAGMA.exec(strippedStatement.trim()) ?? []
  if (!name) {
    return { ok: false, reason: 'Unsupported or mutating PRAGMA statement is not permitted in Vuzuveru.' }
  }
  if (MUTATING_PRAGMA_NAMES.has(name.toLowerCase())) {
    return { ok: false, reason: `PRAGMA ${name} mutates database state and is not permitted in Vuzuveru.` }
  }
  return argument && !READ_ONLY_PRAGMA_FUNCTIONS.has(name.toLowerCase())
    ? {
        ok: false,
        reason: `PRAGMA ${name}(...) may modify database settings and is not permitted in Vuzuveru.`,
      }
    : { ok: true }
}
