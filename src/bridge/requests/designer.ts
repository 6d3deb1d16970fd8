/*
 * Declares the two requests that turn a query graph into SQL and SQL into a query graph, each by
 * its channel and argument count.
 */
import { IPC_CHANNELS } from '@/bridge/channels'
import { request } from '@/bridge/request'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import type { KnownTable } from '@/shared/designer/knownTables'
import type { QueryGraphIr } from '@/shared/designer/queryGraphIr'

/**
 * The counts include the optional `known`, which would otherwise be cut off before sending.
 */
export const designer = {
  emitSql: request<(ir: QueryGraphIr, known?: KnownTable[]) => { sql: string }>(
    IPC_CHANNELS.DESIGNER_EMIT_SQL,
    2,
  ),
  parseSqlToIr: request<(sql: string, dialect: SqlDialect, known?: KnownTable[]) => QueryGraphIr>(
    IPC_CHANNELS.DESIGNER_PARSE_SQL,
    3,
  ),
}
