import { isFileBasedDataSource } from '@/shared/data/dataSourceType'
import type { ConnectionProfile } from './connectionProfile'

/** As when it came with a project whose data file lay elsewhere. */
export const lacksDataFile = ({ type, filePath }: ConnectionProfile): boolean =>
  isFileBasedDataSource(type) && !filePath?.trim()
