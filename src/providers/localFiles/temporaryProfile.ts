import { basename } from 'node:path'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'

/** For a connection that is opened only to see whether that works. */
export const createTemporaryProfile = (
  type: 'csv' | 'excel',
  filePath: string,
  name: string,
): ConnectionProfile => {
  const now = new Date()
  return {
    id: `__test_${now.getTime()}`,
    name: name || basename(filePath),
    type,
    environment: 'local',
    filePath,
    readOnly: true,
    hasStoredPassword: false,
    createdAt: now.toISOString(),
    updatedAt: now.toISOString(),
  }
}
