import type { DataSourceType } from '@/shared/data/dataSourceType'
import type { ConnectionProfile } from './connectionProfile'

/**
 * SQLite is a file too but isn't listed, so it stays writable unless the profile sets `readOnly`.
 */
const READ_ONLY_TYPES: readonly DataSourceType[] = ['csv', 'excel', 'access']

/** Nothing can be created or changed there. */
export const isReadOnlySource = ({ type, readOnly }: Pick<ConnectionProfile, 'type' | 'readOnly'>): boolean =>
  readOnly === true || READ_ONLY_TYPES.includes(type)
