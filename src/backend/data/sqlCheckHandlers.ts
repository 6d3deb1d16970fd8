import type { RequestTable } from '@/bridge/requestTable'
import { analyzeSqlSafety } from '@/providers/safety/analyzeSqlSafety'
import { isReadOnlySelectSql } from '@/providers/safety/isReadOnlySelectSql'

export const registerSqlCheckHandlers = (requests: RequestTable): void => {
  requests.handle('query', { analyzeSafety: analyzeSqlSafety })
  requests.handle('insights', { validateReadOnlySql: isReadOnlySelectSql })
}
