import { basename } from 'node:path'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'

/** For a connection that lives as long as its test. */
export const describeTestProfile = (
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
