/*
 * Lists the way to the cross-source sandbox and, indented beneath it, a row for each saved
 * sandbox. Which row is marked depends on the view in front and the id of the saved sandbox being
 * shown.
 */
import { Layers } from 'lucide-react'
import { useFederationStore } from '@/frontend/federation/federationStore'
import {
  showSandboxView,
  showSavedSandbox,
  useSavedSandboxes,
  useShownSandboxId,
} from '@/frontend/federation/savedSandboxes'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { ListRow } from '@/frontend/ui/ListRow'
import { Spinner } from '@/frontend/ui/Spinner'
import { countOf } from '@/shared/counts'
import { SidebarHubItem } from './SidebarHubItem'

/**
 * The small dot sits in a box of fixed size, so the names stay aligned.
 */
const Dot = () => (
  <span className="grid size-3.5 place-items-center">
    <span className="size-1.5 rounded-full bg-accent" />
  </span>
)

/** The way to the sandbox, with the saved ones under it. */
export const SandboxRows = () => {
  const sandboxes = useSavedSandboxes()
  const shownId = useShownSandboxId()
  // Only the row with this id swaps its dot for a spinner.
  const openingId = useFederationStore((state) => state.openingSavedId)
  // The upper row is marked only if the view is in front without a saved sandbox; otherwise the
  // saved one's row carries the mark.
  const isInFront = useWorkbenchStore((state) => state.activeView === 'federation')
  return (
    <>
      <SidebarHubItem
        icon={Layers}
        label="Cross-Source Sandbox"
        active={isInFront && !shownId}
        onClick={showSandboxView}
      />
      {sandboxes.map(({ id, name, sources }) => (
        <ListRow
          key={id}
          className="ml-5.5"
          icon={id === openingId ? Spinner : Dot}
          title={`${name} (${countOf(sources.length, 'source')})`}
          badge={sources.length}
          selected={id === shownId}
          onClick={() => showSavedSandbox(id)}
        >
          {name}
        </ListRow>
      ))}
    </>
  )
}
