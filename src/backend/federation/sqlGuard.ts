/*
 * Decides whether a query may run on the staged tables, and words the refusal if not. The text is
 * first stripped of comments and of the contents of quotes, so that the later checks see just the
 * SQL itself. The checks run from the general to the particular, and the first that fails gives
 * the message.
 */
import { writePlainSql } from '@/providers/safety/plainSql'
import type { Outcome } from '@/shared/outcome'
import { splitSql } from '@/shared/sql/tokenizer/sqlPieces'
import { wordsOf } from '@/shared/wordsOf'

/**
 * Word boundaries on both sides keep a listed word from matching inside a longer name: glob is not
 * found in global_total.
 */
const anyWordOf = (words: string): string => `\\b(?:${wordsOf(words).join('|')})\\b`

const ALLOWED_LEADERS_RE = /^(?:SELECT|WITH|VALUES|EXPLAIN|DESCRIBE|SHOW|SUMMARIZE)\b/i

const KEYWORDS = anyWordOf(`
  COPY ATTACH DETACH INSTALL LOAD EXPORT IMPORT PRAGMA SET RESET CREATE DROP ALTER INSERT UPDATE DELETE MERGE
  TRUNCATE CALL VACUUM CHECKPOINT USE EXEC EXECUTE GRANT REVOKE BEGIN COMMIT ROLLBACK PREPARE DEALLOCATE SECRET
  INTO`)

/** A word beside a dot is a table or a column, whatever its name. A number's dot doesn't count. */
const FORBIDDEN_KEYWORDS_RE = new RegExp(
  String.raw`(?<!(?:\b[a-z_]\w*|")\s*\.\s*)${KEYWORDS}(?!\s*\.\s*[a-z_"])`,
  'i',
)

/**
 * A match needs no parenthesis behind it, so a bare column called glob is refused too. Without the
 * g flag, exec keeps no position between calls.
 */
const FORBIDDEN_FUNCTIONS_RE = new RegExp(
  anyWordOf(`
  read_csv read_csv_auto read_parquet read_json read_json_auto read_ndjson read_ndjson_auto read_ndjson_objects
  read_json_objects read_json_objects_auto read_text read_blob read_xlsx sniff_csv parquet_scan parquet_metadata
  parquet_schema parquet_file_metadata parquet_kv_metadata sqlite_scan sqlite_attach postgres_scan postgres_query
  mysql_scan mysql_query iceberg_scan iceberg_metadata delta_scan glob duckdb_secrets duckdb_settings
  duckdb_databases duckdb_extensions duckdb_logs getenv current_setting http_get http_post http_put http_head
  http_delete`),
  'i',
)

const SANDBOX = 'Cross-Source Federation Sandbox'
const EMPTY = 'SQL query is empty.'

/** Texts and quoted names are emptied, but a quoted name that is called stays visible. */
const stripSqlCommentsAndLiterals = (sql: string): string =>
  writePlainSql(
    splitSql(sql, 'duckdb'),
    'duckdb',
    () => "''",
    ({ content }) => `"${content.replace(/\W/g, ' ')}"`,
  ).replace(/"([^"]*)"(\s*\()?/g, (_all, name: string, call?: string) => (call ? ` ${name} ${call}` : '""'))

/**
 * Returns the message of the first check that fails, or undefined when the query may run.
 */
const findRefusal = (sql: string): string | undefined => {
  if (!sql.trim()) return EMPTY
  const stripped = stripSqlCommentsAndLiterals(sql)
  if (!stripped.trim()) return 'SQL query contains only comments.'
  // Blank pieces are dropped, so "SELECT 1; -- done" is one statement, and ";;" is none and counts
  // as empty.
  const [statement, second] = stripped
    .split(';')
    .map((piece) => piece.trim())
    .filter(Boolean)
  if (!statement) return EMPTY
  if (second) {
    return `Multi-statement SQL batches are not permitted in the ${SANDBOX}. Run one read-only query at a time.`
  }
  // A statement that doesn't begin with a word, such as "(SELECT 1)", is reported as UNKNOWN.
  if (!ALLOWED_LEADERS_RE.test(statement)) {
    const word = /^[a-z_]\w*/i.exec(statement)?.[0].toUpperCase() ?? 'UNKNOWN'
    return `${word} statements are not permitted in the ${SANDBOX}. Only read-only SELECT, WITH, VALUES, EXPLAIN, DESCRIBE, SHOW, or SUMMARIZE queries are allowed.`
  }
  // Texts were emptied before, so a file path after FROM shows up here as two single quotes,
  // whatever it held.
  if (/\b(?:FROM|JOIN)\s+''/i.test(statement)) {
    return `Direct file path queries are disabled in the ${SANDBOX}. Query staged source aliases instead.`
  }
  // In "SELECT 1.INTO t2" the dot belongs to a number, so INTO is still found; in "orders.import"
  // the word is a column.
  const keyword = FORBIDDEN_KEYWORDS_RE.exec(statement)?.[0]
  if (keyword) return `Keyword ${keyword.toUpperCase()} is not permitted in the read-only ${SANDBOX}.`
  const name = FORBIDDEN_FUNCTIONS_RE.exec(statement)?.[0]
  return name && `External or system function "${name}" is blocked in the ${SANDBOX}.`
}

/** Keeps the staged tables as they are. Files and the network are shut off in the engine; here they get a message. */
export const validateFederationDuckDbSql = (sql: string): Outcome => {
  const error = findRefusal(sql)
  return error ? { ok: false, error } : { ok: true }
}
