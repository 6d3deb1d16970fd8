import type { SqlDialect } from '@/shared/data/sqlDialect'
import type { SqlPiece } from '@/shared/sql/tokenizer/sqlPieces'
import { writePlainSql } from './plainSql'

/**
 * SQL Server needs no semicolon. So another statement can follow a query, and a grammar takes its first word
 * for an alias. None of these words occurs in a query that only reads.
 */
const TSQL_STATEMENT =
  /\b(?:ALTER|BACKUP|CHECKPOINT|COMMIT|CREATE|DBCC|DEALLOCATE|DELETE|DENY|DROP|DUMP|EXEC|EXECUTE|GRANT|INSERT|KILL|LOAD|NEXT\s+VALUE\s+FOR|RECONFIGURE|RESTORE|REVERT|REVOKE|ROLLBACK|SAVE|SET|SETUSER|SHUTDOWN|TRIGGER|TRUNCATE|UPDATE|UPDATETEXT|USE(?!\s+(?:HINT|PLAN)\b)|WAITFOR|WRITETEXT)\b/i

/** These functions send a text to another server, which runs whatever it says. */
const TSQL_REMOTE_QUERY = /\b(OPENQUERY|OPENROWSET)\s*\((?!\s*BULK\b)/i

const POSTGRES_FUNCTIONS = [
  // These run a text, which can hide the name of a function by putting it together.
  'query_to_xml\\w*|ts_(?:stat|rewrite)',
  'lo_(?!get\\b)\\w+|lowrite|nextval|setval|set_config|dblink\\w*',
  'pg_(?:terminate_backend|cancel_backend|reload_conf|rotate_logfile|promote|notify|switch_wal)',
  'pg_(?:create|copy|drop|backup|file|import|clear|restore)_\\w+|pg_stat_reset\\w*',
  'pg_(?:logical_emit_message|logical_slot_get\\w*|replication\\w*|wal_replay_pause|wal_replay_resume)',
].join('|')

/** Functions of the server that write data, files or settings, though a query calls them. */
const WRITING_FUNCTION: Partial<Record<SqlDialect, RegExp>> = {
  postgres: new RegExp(`\\b(${POSTGRES_FUNCTIONS})"?\\s*\\(`, 'i'),
  duckdb: /\b(nextval|(?:en|dis)able_(?:logging|profiling))"?\s*\(/i,
  mysql: /\b((?:nextval|setval)(?=`?\s*\()|next\s+value\s+for\b)/i,
  sqlite: /\b(load_extension(?=["`\]]?\s*\()|pragma_optimize\b)/i,
  oracle:
    /\b((?<=\.\s*"?)nextval\b|(?:dbms_(?:xmlquery|xmlsave|xmlstore|sql|job|scheduler|java)|utl_(?:file|http|smtp|tcp))(?="?\s*\.))/i,
}

/** The word that makes a text do more than read, although it looks like a query. */
export const findSideEffect = (
  pieces: SqlPiece[],
  strippedSql: string,
  dialect: SqlDialect,
): string | undefined => {
  if (dialect !== 'tsql') return WRITING_FUNCTION[dialect]?.exec(strippedSql)?.[1]
  const codeAlone = writePlainSql(
    pieces,
    dialect,
    () => "''",
    () => '[]',
  )
  return (TSQL_STATEMENT.exec(codeAlone) ?? TSQL_REMOTE_QUERY.exec(codeAlone)?.slice(1))?.[0]
}
