import type { TableReader } from './sourceTable'

export type CopiedFileKind = 'excel' | 'access'

/** By name, because a worker can be told only that. */
export const TABLE_READERS: Record<CopiedFileKind, () => Promise<TableReader>> = {
  excel: async () => (await import('@/providers/localFiles/workbook/readWorkbook')).readWorkbook,
  access: async () => (await import('@/providers/access/readAccessTables')).readAccessTables,
}
