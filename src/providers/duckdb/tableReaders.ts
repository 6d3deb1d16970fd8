import type { TableReader } from './sourceTable'

export type CopiedFileKind = 'excel' | 'access'

/** Found by name, because a worker can be sent a name but no function. */
export const TABLE_READERS: Record<CopiedFileKind, () => Promise<TableReader>> = {
  excel: async () => (await import('@/providers/localFiles/workbook/readWorkbook')).readWorkbook,
  access: async () => (await import('@/providers/access/readAccessTables')).readAccessTables,
}
