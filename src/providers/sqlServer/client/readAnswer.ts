import sql, { type IRecordSet, type IResult } from 'mssql'
import { COLUMN_READERS } from './columnReaders'

export interface ServerAnswer {
  recordSets: RecordSet[]
  /** The counts that the server reported, those of triggers among them. */
  rowsAffected: number[]
}

export interface RecordSet {
  columns: ServerColumn[]
  rows: unknown[][]
}

export interface ServerColumn {
  name: string
  /** As the catalog has it; absent for a column without a type. */
  dataType?: string
  nullable: boolean
  isIdentity: boolean
}

const typeNames = new Map<unknown, string>(
  Object.entries(sql.TYPES).map(([name, type]) => [
    type,
    name === 'Variant' ? 'sql_variant' : name.toLowerCase(),
  ]),
)

const readRecordSet = (records: IRecordSet<object>): RecordSet => {
  const columns = Object.values(records.columns).map(({ name, type, udt, nullable, identity }) => ({
    name,
    dataType: udt?.name ?? typeNames.get(type),
    nullable,
    isIdentity: identity,
  }))
  // The client puts the pieces of a JSON or XML answer together, in a row that isn't a list.
  const rows: unknown[][] = Array.from(records, (row) => (Array.isArray(row) ? row : Object.values(row)))
  columns.forEach(({ dataType }, index) => {
    const read = COLUMN_READERS.get(dataType ?? '')
    if (read) for (const row of rows) row[index] = read(row[index])
  })
  return { columns, rows }
}

export const readAnswer = ({ recordsets, rowsAffected }: IResult<object>): ServerAnswer => ({
  recordSets: Array.from(recordsets, readRecordSet),
  rowsAffected,
})
