import { isFileBasedDataSource } from '@/shared/data/dataSourceType'
import type { ConnectionProfile } from './connectionProfile'

/** Happens when a project is imported on a machine that doesn't have the data file. */
export const lacksDataFile = ({ type, filePath }: ConnectionProfile): boolean =>
  isFileBasedDataSource(type) && !filePath?.trim()
