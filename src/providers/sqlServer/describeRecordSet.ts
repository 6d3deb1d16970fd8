/*
 * Turns one record set of the server into a page of a result: rows that come as arrays become
 * objects keyed by column name, and the page is cut from them as the request asks.
 */
import { arrayRowsToObjects } from '@/providers/common/cellValues'
import { applyRowPagination } from '@/providers/common/pagination'
import { disambiguateColumnNames } from '@/providers/common/resultColumns'
import type { QueryRequest } from '@/shared/data/queryRequest'
import type { ResultSet } from '@/shared/data/queryResult'
import type { RecordSet } from './client/readAnswer'

export const describeRecordSet = (
  { columns, rows }: RecordSet,
  rowsAffected: number | undefined,
  request: QueryRequest,
): ResultSet => {
  // Rows become objects, so the names must differ. A nameless column is called after its place,
  // counted from 1.
  const names = disambiguateColumnNames(columns.map(({ name }, index) => name || `column_${index + 1}`))
  const described = columns.map(({ name, dataType = 'NVARCHAR', nullable, isIdentity }, index) => ({
    name: names[index] ?? name,
    dataType,
    nullable,
    ...(isIdentity ? { isIdentity, isPrimaryKey: true } : {}),
  }))
  const resultSet = applyRowPagination(arrayRowsToObjects(names, rows), described, request)
  return rowsAffected === undefined ? resultSet : { ...resultSet, affectedRows: rowsAffected }
}
