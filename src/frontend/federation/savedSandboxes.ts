import { useEffect } from 'react'
import { listSavedWork, tellWhatGoesAlong } from '@/frontend/common/savedWork'
import { showToast } from '@/frontend/shell/toasts'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { confirm } from '@/frontend/ui/overlay/confirm'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import { makeFederationConnectionId } from '@/shared/federation/federationConnectionId'
import type { SandboxOpenResult, SavedSandbox } from '@/shared/federation/savedSandbox'
import { useFederationStore } from './federationStore'

/** Listed afresh for each view that shows them: opening a sample may have added one. */
export const useSavedSandboxes = (): SavedSandbox[] => {
  useEffect(() => void useFederationStore.getState().loadSavedSandboxes(), [])
  return useFederationStore((state) => state.savedSandboxes)
}

/** The saved sandbox that is on the screen. */
export const useShownSandboxId = (): string | null => {
  const isShown = useWorkbenchStore((state) => state.activeView === 'federation')
  return useFederationStore((state) => (isShown ? state.activeSavedSandboxId : null))
}

export const showSandboxView = (): void => {
  const { openFederationSandbox, activeConnectionId } = useWorkbenchStore.getState()
  openFederationSandbox(activeConnectionId ?? undefined)
}

/** Opening may save the connections of a sample, which the lists then take up. */
export const openSandbox = async (id: string): Promise<SandboxOpenResult | null> => {
  const opened = await useFederationStore.getState().openSavedSandbox(id)
  if (opened) await useWorkbenchStore.getState().refreshConnections()
  return opened
}

/** All that was saved in it is deleted too, and so are its tabs. */
export const deleteSandbox = async ({ id, name }: SavedSandbox): Promise<void> => {
  const work = await listSavedWork(makeFederationConnectionId(id))
  const text = tellWhatGoesAlong(work)
  if (!(await confirm({ title: `Delete "${name}"?`, text, confirm: 'Delete', danger: true }))) return
  if (!(await useFederationStore.getState().deleteSavedSandbox(id))) return
  const deletedIds = [...work.insights, ...work.worksheets].map((item) => item.id)
  const { workspaceTabs, closeWorkspaceTab } = useWorkbenchStore.getState()
  for (const tab of workspaceTabs) {
    const shownId =
      tab.kind === 'insight' ? tab.insightTabId : tab.kind === 'worksheet' ? tab.worksheetId : undefined
    if (shownId && deletedIds.includes(shownId)) closeWorkspaceTab(tab.id, { force: true })
  }
  showToast(`Deleted saved sandbox "${name}"`)
}

export const showSavedSandbox = (id: string): void => {
  showSandboxView()
  void openSandbox(id)
}

/** Signing in leads to that connection's own workspace, from where `comeBack` returns. */
const signIn = (profile: ConnectionProfile, comeBack: () => void): void => {
  useWorkbenchStore.getState().openSignInConnectionModal(profile)
  const stopWatching = useWorkbenchStore.subscribe(({ connectModalOpen, connections }) => {
    if (connectModalOpen) return
    stopWatching()
    const saved = connections.find((connection) => connection.id === profile.id)
    if (saved?.updatedAt !== profile.updatedAt) comeBack()
  })
}

/** After signing in, opens the sandbox again to stage what was missing. */
export const signInForSandbox = (id: string, profile: ConnectionProfile): void =>
  signIn(profile, () => showSavedSandbox(id))

/** After signing in, lists the connection's tables in the dialog that adds a source. */
export const signInForSource = (profile: ConnectionProfile): void => {
  const { closeAddSourceModal, openAddSourceModal } = useFederationStore.getState()
  closeAddSourceModal()
  signIn(profile, () => {
    showSandboxView()
    openAddSourceModal(profile.id)
  })
}
