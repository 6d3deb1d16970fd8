import type { ResultColumn } from '@/shared/data/queryResult'
import type { ServerColumn } from './client/readAnswer'

/** The server tells of a result's columns which one it numbers, and not which are the key. */
export const describeColumn = ({
  name,
  dataType = 'NVARCHAR',
  nullable,
  isIdentity,
}: ServerColumn): ResultColumn => ({
  name,
  dataType,
  nullable,
  ...(isIdentity ? { isIdentity, isPrimaryKey: true } : {}),
})
