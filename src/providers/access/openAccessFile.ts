import { readFile } from 'node:fs/promises'
import { runInNewContext } from 'node:vm'
import type { Column, Value } from 'mdb-reader'
import { extractErrorMessage } from '@/shared/errorMessage'
import { type DeclaredColumn, declareMisreadAsBinary, readResultTypes } from './tableDefinition'

/** In a damaged file, pages can point at each other in a circle. Only a time-out ends such a read. */
const stopWhenEndless = <T>(read: () => T, timeoutMs: number): T => {
  try {
    return runInNewContext('read()', { read }, { timeout: timeoutMs })
  } catch (error) {
    // The time-out comes from the other context, so it's no instance of this context's `Error`.
    if (error instanceof Error) throw error
    throw new Error('The file is not a valid database: reading it does not end.', { cause: error })
  }
}

/** Far more than any computer needs for a file of this size. */
const getLongestRead = (bytes: number): number => 2000 + Math.ceil(bytes / 1000)

const loadReader = async () => {
  try {
    return (await import('mdb-reader')).default
  } catch (error) {
    throw new Error(`The class MDBReader failed to load. ${extractErrorMessage(error)}`)
  }
}

type Row = Record<string, Value>

/** An entry in the file's list of what it holds. */
type FileObject = { Id: number; Name: string; Type: number; LvProp: Buffer | null }

const LOCAL_TABLE = 1
const PAGE_NUMBER = 0xff_ff_ff

export interface AccessColumn extends Pick<Column, 'name' | 'type'> {
  /** What the column was declared as, where its values come as bytes that are still to be read. */
  bytesOf?: DeclaredColumn
}

interface AccessTable {
  columns: AccessColumn[]
  rows: Row[]
}

interface AccessFile {
  /** Without system tables and linked tables. */
  tableNames: string[]
  /** To be called once for each table, since it changes the declarations in the file's copy in memory. */
  readTable(name: string): AccessTable
}

export const openAccessFile = async (path: string): Promise<AccessFile> => {
  const Reader = await loadReader()
  const content = await readFile(path)
  const timeoutMs = getLongestRead(content.length)

  const open = () => {
    const reader = new Reader(content)
    // The reader gets past the password of the older format, which doesn't encrypt the data.
    if (reader.getPassword() !== null) throw new Error('The database has a password.')
    const tableNames = reader.getTableNames({ normalTables: true, systemTables: false, linkedTables: false })
    return { reader, tableNames }
  }
  const { reader, tableNames } = stopWhenEndless(open, timeoutMs)

  let objects: FileObject[] | undefined

  const readTable = (name: string): AccessTable => {
    objects ??= reader
      .getTable('MSysObjects')
      .getData<FileObject>({ columns: ['Id', 'Name', 'Type', 'LvProp'] })
    const object = objects.find(({ Name, Type }) => Name === name && (Type & 0x7f) === LOCAL_TABLE)
    const misread = object ? declareMisreadAsBinary(content, object.Id & PAGE_NUMBER) : []
    const hasCalculated = misread.some((column) => column?.isCalculated)
    const resultTypes = hasCalculated && object?.LvProp ? readResultTypes(object.LvProp) : undefined
    const table = reader.getTable(name)
    const columns = table.getColumns().map(({ name, type }, index): AccessColumn => {
      const declared = misread[index]
      const resultType = declared?.isCalculated && resultTypes?.get(name)
      return { name, type, bytesOf: resultType ? { type: resultType, isCalculated: true } : declared }
    })
    return { columns, rows: columns.length > 0 ? table.getData<Row>() : [] }
  }
  return { tableNames, readTable: (name) => stopWhenEndless(() => readTable(name), timeoutMs) }
}
