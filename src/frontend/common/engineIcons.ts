import { Database, FileSpreadsheet, HardDrive, Server } from 'lucide-react'
import type { Icon } from '@/frontend/ui/icon'
import { type DataSourceType, isFileBasedDataSource } from '@/shared/data/dataSourceType'

/** For lists in which every engine has its place: what kind of source it is. */
export const getEngineKindIcon = (type: DataSourceType): Icon => {
  if (type === 'sqlite') return HardDrive
  return isFileBasedDataSource(type) ? FileSpreadsheet : Server
}

/** For connections side by side, where servers should differ a little too. */
export const getEngineIcon = (type: DataSourceType): Icon =>
  type === 'postgres' || type === 'mysql' ? Database : getEngineKindIcon(type)
