import type { RoleCapabilities } from '@/shared/roles/roleCapabilities'
import { useRoleStore } from './roleStore'

/** The same record until the role or one of its switches changes. */
export const useOfferedCapabilities = (): RoleCapabilities => useRoleStore((state) => state.capabilities)
