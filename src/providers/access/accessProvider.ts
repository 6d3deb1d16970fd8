import { existsSync } from 'node:fs'
import { tryConnection } from '@/providers/common/tryConnection'
import { CopiedFileProvider } from '@/providers/duckdb/copiedFileProvider'
import { copyTables } from '@/providers/duckdb/copyTables'
import type { MemoryDatabase } from '@/providers/duckdb/memoryDatabase'
import { requireReadableFile } from '@/providers/duckdb/requireReadableFile'
import type { CopiedTable } from '@/providers/duckdb/sourceTable'
import type { ConnectionProfileInput } from '@/shared/connections/connectionProfileInput'
import { countOf } from '@/shared/counts'
import type { ConnectionTestResult } from '@/shared/data/connectionTestResult'
import { extractErrorMessage } from '@/shared/errorMessage'
import { openAccessFile } from './openAccessFile'

const PROTECTED = /encrypt|password|crypto|cipher/i
const UNREADABLE = /not a valid|signature|format|jet|header|out of range|wrong page|page type/i

/** The error text for the user. The file reader's own words are replaced or put behind it. */
export const classifyAccessError = (error: unknown): string => {
  const text = extractErrorMessage(error)
  if (PROTECTED.test(text)) {
    return 'This Microsoft Access database is password-protected or encrypted. Export an unencrypted copy or convert it to SQLite/CSV to query it read-only.'
  }
  if (UNREADABLE.test(text)) {
    return `Unable to read Microsoft Access file: it may be corrupted, encrypted, or not a valid .accdb/.mdb database. (${text})`
  }
  return `Microsoft Access read error: ${text}`
}

const countTables = async (path: string): Promise<string> => {
  try {
    await requireReadableFile(path)
    const { length } = (await openAccessFile(path)).tableNames
    return `MS Access Read-Only (${countOf(length, 'table')})`
  } catch (error) {
    throw new Error(classifyAccessError(error))
  }
}

export class AccessProvider extends CopiedFileProvider {
  readonly type = 'access'
  protected readonly label = 'Microsoft Access'

  constructor() {
    super(['accdb', 'mdb'], {
      pathRequired: 'Microsoft Access connection requires a filePath.',
      notFound: 'Microsoft Access file not found',
    })
  }

  async testConnection({ filePath = '' }: ConnectionProfileInput): Promise<ConnectionTestResult> {
    const path = filePath.trim()
    if (!path) {
      return { ok: false, latencyMs: 0, error: 'Microsoft Access file path (.accdb or .mdb) is required.' }
    }
    const find = async () => {
      if (!existsSync(path)) throw new Error(`Access file not found: ${path}`)
      return { close: () => {} }
    }
    return tryConnection(find, () => countTables(path))
  }

  protected copyFile(path: string, database: MemoryDatabase): Promise<CopiedTable[]> {
    return copyTables('access', path, database)
  }

  protected override explainError(error: unknown): Error {
    return new Error(classifyAccessError(error), { cause: error })
  }
}
