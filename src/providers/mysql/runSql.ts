import type { FieldPacket } from 'mysql2'
import type { PoolConnection } from 'mysql2/promise'
import type { QueryOutput } from '@/providers/common/answerQuery'
import { arrayRowsToObjects } from '@/providers/common/cellValues'
import { applyRowPagination } from '@/providers/common/pagination'
import { disambiguateColumnNames } from '@/providers/common/resultColumns'
import { extractRichSqlError } from '@/providers/common/richSqlError'
import type { QueryRequest } from '@/shared/data/queryRequest'
import type { ResultColumn, ResultSet } from '@/shared/data/queryResult'
import { type StatementResult, sendSql } from './sendSql'
import { nameType } from './typeNames'

/** Bits of a field's flags. */
const PRIMARY_KEY = 2
const AUTO_INCREMENT = 512

const describeColumn = (name: string, field: FieldPacket): ResultColumn => {
  const flags = Number(field.flags)
  return {
    name,
    dataType: nameType(field),
    nullable: true,
    ...(flags & PRIMARY_KEY ? { isPrimaryKey: true } : {}),
    ...(flags & AUTO_INCREMENT ? { isIdentity: true } : {}),
  }
}

const describeResult = (result: StatementResult, request: QueryRequest): ResultSet => {
  if (result.kind === 'change') {
    return { columns: [], rows: [], rowCount: 0, affectedRows: result.affectedRows }
  }
  const { fields, rows } = result
  const names = disambiguateColumnNames(fields.map(({ name }, index) => name || `column_${index + 1}`))
  const columns = fields.map((field, index) => describeColumn(names[index] ?? field.name, field))
  return applyRowPagination(arrayRowsToObjects(names, rows), columns, request)
}

export const runSql = async (client: PoolConnection, request: QueryRequest): Promise<QueryOutput> => {
  try {
    const results = await sendSql(client, request.sql)
    return { resultSets: results.map((result) => describeResult(result, request)) }
  } catch (error) {
    return { resultSets: [], error: extractRichSqlError(error) }
  }
}
