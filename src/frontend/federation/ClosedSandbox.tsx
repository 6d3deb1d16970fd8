import { showToast } from '@/frontend/shell/toasts'
import { Button } from '@/frontend/ui/Button'
import { Callout } from '@/frontend/ui/Callout'
import {
  extractFederationSessionId,
  type FederationConnectionId,
} from '@/shared/federation/federationConnectionId'
import { useFederationStore } from './federationStore'
import { openSandbox, showSandboxView, useSavedSandboxes } from './savedSandboxes'

interface ClosedSandboxProps {
  connectionId: FederationConnectionId
  /** Repeats the action that found the sandbox closed. */
  onOpened: () => void
}

/** In place of an error that only opening the sandbox can mend. */
export const ClosedSandbox = ({ connectionId, onOpened }: ClosedSandboxProps) => {
  const id = extractFederationSessionId(connectionId) ?? ''
  const saved = useSavedSandboxes().find((sandbox) => sandbox.id === id)
  const isOpening = useFederationStore((state) => state.openingSavedId === id)

  const openSaved = async () => {
    if (await openSandbox(id)) return onOpened()
    const { error } = useFederationStore.getState()
    if (error) showToast(error, 'error')
  }
  /** Under its old id, by which the query finds the tables again once they are staged. */
  const openEmpty = async () => {
    if (await useFederationStore.getState().ensureSession(undefined, id)) showSandboxView()
  }
  return (
    <Callout
      kind="warning"
      title={saved ? `The sandbox "${saved.name}" is closed.` : "This query's sandbox is closed."}
      action={
        <Button size="small" busy={isOpening} onClick={() => void (saved ? openSaved() : openEmpty())}>
          Open Again
        </Button>
      }
    >
      {saved
        ? 'Opening it stages its sources anew and runs the query.'
        : "It isn't saved, so its sources have to be staged again."}
    </Callout>
  )
}
