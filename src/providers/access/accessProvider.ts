import { existsSync } from 'node:fs'
import { tryConnection } from '@/providers/common/tryConnection'
import { CopiedFileProvider } from '@/providers/duckdb/copiedFileProvider'
import { copyTables } from '@/providers/duckdb/copyTables'
import type { MemoryDatabase } from '@/providers/duckdb/memoryDatabase'
import { requireReadableFile } from '@/providers/duckdb/requireReadableFile'
import type { ConnectionProfileInput } from '@/shared/connections/connectionProfileInput'
import type { ConnectionTestResult } from '@/shared/data/connectionTestResult'
import { classifyAccessError } from './classifyAccessError'
import { openAccessFile } from './openAccessFile'

const countTables = async (path: string): Promise<string> => {
  try {
    await requireReadableFile(path)
    const { length } = (await openAccessFile(path)).tableNames
    return `MS Access Read-Only (${length} ${length === 1 ? 'table' : 'tables'})`
  } catch (error) {
    throw new Error(classifyAccessError(error))
  }
}

export class AccessProvider extends CopiedFileProvider {
  readonly type = 'access'

  constructor() {
    super(['accdb', 'mdb'], {
      connection: 'Microsoft Access connection',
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

  protected copyFile(path: string, database: MemoryDatabase): Promise<string[]> {
    return copyTables('access', path, database)
  }

  protected override explainError(error: unknown): Error {
    return new Error(classifyAccessError(error), { cause: error })
  }
}
