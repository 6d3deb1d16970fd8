/*
 * Answers the designer's two requests: SQL from a graph, in the dialect that the graph itself
 * names, and a graph from SQL.
 */
import type { RequestTable } from '@/bridge/requestTable'
import { emitSqlFromIr } from '@/shared/designer/emit/emitSqlFromIr'
import { parseSqlToIr } from './parseSqlToIr'

export const registerDesignerHandlers = (requests: RequestTable): void =>
  requests.handle('designer', {
    emitSql: (ir, known) => ({ sql: emitSqlFromIr(ir, ir.dialect, known) }),
    parseSqlToIr: (sql, dialect, known) => parseSqlToIr(sql, dialect, known),
  })
