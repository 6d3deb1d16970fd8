import { useMemo } from 'react'
import type { RoleCapabilities } from '@/shared/roles/roleCapabilities'
import { offeredCapabilities } from './offeredCapabilities'
import { useRoleStore } from './roleStore'

/** The same record until the role or one of its switches changes. */
export const useOfferedCapabilities = (): RoleCapabilities => {
  const capabilities = useRoleStore((state) => state.capabilities)
  return useMemo(() => offeredCapabilities(capabilities), [capabilities])
}
