import { create } from 'zustand'
import type { SchemaCatalog } from '@/shared/data/schemaCatalog'
import type { SavedSandbox } from '@/shared/federation/savedSandbox'

export interface FederationState {
  /** Of the current session. */
  catalog: SchemaCatalog | null
  savedSandboxes: SavedSandbox[]
  activeSavedSandboxId: string | null
  openingSavedId: string | null
  preselectedConnectionId: string | null
  refreshSandboxArtifacts: (sessionId?: string) => Promise<void>
}

export const useFederationStore = create<FederationState>(() => ({
  catalog: null,
  savedSandboxes: [],
  activeSavedSandboxId: null,
  openingSavedId: null,
  preselectedConnectionId: null,
  refreshSandboxArtifacts: async () => {},
}))
