import type { ColumnDefinition } from 'better-sqlite3'
import { letOthersIn } from '@/providers/common/letOthersIn'
import { ResultPage } from '@/providers/common/resultPage'
import type { SqliteStatement } from '@/providers/sqlite/engine'
import type { QueryRequest } from '@/shared/data/queryRequest'
import { countNextMembers, FIRST_MEMBERS } from '@/shared/writtenJson'
import type { WrittenResultSet } from './protocol'

export type RowStatement = SqliteStatement<[], unknown[]>

const findValueType = (value: unknown): string | undefined => {
  if (value === null) return undefined
  if (typeof value === 'bigint') return 'INTEGER'
  if (typeof value === 'number') return 'REAL'
  return typeof value === 'string' ? 'TEXT' : 'BLOB'
}

const joinTypes = (known: string | undefined, type: string | undefined): string | undefined => {
  if (known === type || type === undefined) return known
  if (known === undefined) return type
  return [known, type].every((each) => each === 'INTEGER' || each === 'REAL') ? 'REAL' : 'TEXT'
}

/** Writes its rows to JSON in pieces, to free them early. All at the end would take twice as long. */
class WrittenPage {
  private readonly page: ResultPage
  /** The engine has no type for computed columns, so these take the type of their values. */
  private readonly valueTypes = new Map<number, string | undefined>()
  private readonly rowsJson: Uint8Array[] = []
  private heldRows = 0
  private rowsPerPiece = FIRST_MEMBERS

  constructor(columns: readonly ColumnDefinition[], request: QueryRequest) {
    const described = columns.map(({ name, type }) => ({ name, dataType: type ?? 'TEXT', nullable: true }))
    this.page = new ResultPage(described, request)
    for (const [index, { type }] of columns.entries())
      if (type === null) this.valueTypes.set(index, undefined)
  }

  get isEnough(): boolean {
    return this.page.isEnough
  }

  add(values: readonly unknown[]): void {
    this.page.add(() => {
      for (const [index, known] of this.valueTypes) {
        this.valueTypes.set(index, joinTypes(known, findValueType(values[index])))
      }
      this.heldRows += 1
      return values
    })
    if (this.heldRows === this.rowsPerPiece) this.write()
  }

  finish(): WrittenResultSet {
    this.write()
    const { rows: _written, columns, ...result } = this.page.finish()
    return {
      ...result,
      columns: columns.map((column, index) => ({
        ...column,
        dataType: this.valueTypes.get(index) ?? column.dataType,
      })),
      rowsJson: this.rowsJson,
    }
  }

  private write(): void {
    const rows = this.page.takeRows()
    this.heldRows = 0
    if (rows.length === 0) return
    const json = JSON.stringify(rows)
    this.rowsJson.push(Buffer.from(json))
    this.rowsPerPiece = countNextMembers(rows.length, json.length)
  }
}

/** The page of the result that the request asks for. Between the rows `throwIfStopped` may end the reading. */
export const readRows = async (
  statement: RowStatement,
  request: QueryRequest,
  throwIfStopped: () => void,
): Promise<WrittenResultSet> => {
  let opened: WrittenPage | undefined
  const getPage = () => {
    // Only with its first step the engine notices a changed schema. Before that, the columns may be outdated.
    opened ??= new WrittenPage(statement.columns(), request)
    return opened
  }
  const isEnough = (): boolean => {
    // A statement that writes must come to its end.
    if (!statement.readonly) return false
    throwIfStopped()
    return getPage().isEnough
  }
  await letOthersIn(statement.raw().safeIntegers().iterate(), (values) => getPage().add(values), isEnough)
  return getPage().finish()
}
