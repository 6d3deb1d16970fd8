import type { RequestTable } from '@/bridge/requestTable'
import { emitSqlFromIr } from '@/shared/designer/emit/emitSqlFromIr'
import { parseSqlToIr } from './parseSqlToIr'

export const registerDesignerHandlers = (requests: RequestTable): void =>
  requests.handle('designer', {
    emitSql: (ir) => ({ sql: emitSqlFromIr(ir) }),
    parseSqlToIr: (sql, dialect, known) => parseSqlToIr(sql, dialect, known),
  })
