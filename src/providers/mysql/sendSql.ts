import type { FieldPacket } from 'mysql2'
import type { PoolConnection } from 'mysql2/promise'
import type { CellValue } from '@/shared/data/cellValue'
import { isRecord } from '@/shared/isRecord'
import { COLUMN_READERS } from './columnReaders'
import { nameType } from './typeNames'

export type StatementResult =
  | { kind: 'rows'; fields: FieldPacket[]; rows: unknown[][] }
  | { kind: 'change'; affectedRows: number; newRowId: number | string }

const readRows = (rows: unknown[][], fields: FieldPacket[]): StatementResult => {
  fields.forEach((field, index) => {
    const read = COLUMN_READERS.get(nameType(field))
    if (read) for (const row of rows) row[index] = read(row[index])
  })
  return { kind: 'rows', fields, rows }
}

const readResult = (answer: unknown, fields: unknown): StatementResult[] => {
  if (Array.isArray(answer) && Array.isArray(fields)) return [readRows(answer, fields)]
  if (!isRecord(answer)) return []
  const { affectedRows, insertId } = answer
  const newRowId = typeof insertId === 'string' ? insertId : Number(insertId ?? 0)
  return [{ kind: 'change', affectedRows: Number(affectedRows ?? 0), newRowId }]
}

/** Sends the text as one request; each of its statements gives one result. */
export const sendSql = async (
  client: PoolConnection,
  sql: string,
  values?: CellValue[],
): Promise<StatementResult[]> => {
  const [answer, fields]: unknown[] = await client.query({ sql, values, rowsAsArray: true })
  // The client gives lists of answers and of their fields when the text held several statements.
  const isList = Array.isArray(fields) && fields.every((entry) => !entry || Array.isArray(entry))
  return isList && Array.isArray(answer)
    ? answer.flatMap((entry, index) => readResult(entry, fields[index]))
    : readResult(answer, fields)
}
