import type { ConnectionProfile } from '@/shared/connections/connectionProfile'

/** A saved connection, called "test". */
export const describeTestProfile = (
  options: Partial<ConnectionProfile> & Pick<ConnectionProfile, 'type'>,
): ConnectionProfile => ({
  id: 'test',
  name: 'Test',
  hasStoredPassword: false,
  createdAt: '2026-01-01T00:00:00.000Z',
  updatedAt: '2026-01-01T00:00:00.000Z',
  ...options,
})
