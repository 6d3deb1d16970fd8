import type { RoleCapabilities } from '@/shared/roles/roleCapabilities'

/** What the role shows, without the parts that this version doesn't have. */
export const offeredCapabilities = (capabilities: RoleCapabilities): RoleCapabilities => ({
  ...capabilities,
  showAiAssistant: capabilities.showAiAssistant,
})
