import sql, { type IColumnMetadata, type IRecordSet, type IResult } from 'mssql'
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

export const readColumns = (columns: IColumnMetadata): ServerColumn[] =>
  Object.values(columns).map(({ name, type, udt, nullable, identity }) => ({
    name,
    dataType: udt?.name ?? typeNames.get(type),
    nullable,
    isIdentity: identity,
  }))

export const createValueReader = (columns: ServerColumn[]): ((row: object) => unknown[]) => {
  const readers = columns.map(({ dataType }) => COLUMN_READERS.get(dataType ?? ''))
  // The client puts the pieces of a JSON or XML answer together, in a row that isn't a list.
  return (row) => Object.values(row).map((value, index) => readers[index]?.(value) ?? value)
}

const readRecordSet = (records: IRecordSet<object>): RecordSet => {
  const columns = readColumns(records.columns)
  return { columns, rows: Array.from(records, createValueReader(columns)) }
}

export const readAnswer = ({ recordsets, rowsAffected }: IResult<object>): ServerAnswer => ({
  recordSets: Array.from(recordsets, readRecordSet),
  rowsAffected,
})
