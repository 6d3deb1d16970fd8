/*
 * Shows the sample library as a dialog with a filter bar, a grid of packs and a row of quick-start
 * files. The packs come from the workbench store, while filter, loading flag, quick files and busy
 * ids come from the sample library store. Mounting reads the listing again, and both the grid and
 * the bar follow the stores from there. A key handler on the window gets Escape and slash before
 * the dialog does.
 */
import { CircleAlert, FileSpreadsheet, SearchX, Sparkles } from 'lucide-react'
import { type RefObject, useEffect, useRef } from 'react'
import { ViewLoading } from '@/frontend/common/ViewLoading'
import { isEditableTarget } from '@/frontend/shell/isEditableTarget'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Button } from '@/frontend/ui/Button'
import { EmptyState } from '@/frontend/ui/EmptyState'
import { Dialog } from '@/frontend/ui/overlay/Dialog'
import type { SamplePackSummary } from '@/shared/samples/samplePackSummary'
import { PackCard } from './PackCard'
import { PackFilterBar } from './PackFilterBar'
import { filterPacks, isCreated, NO_FILTER } from './packFilter'
import {
  askToReset,
  changeFilter,
  launchSample,
  refreshListing,
  useSampleLibraryStore,
} from './sampleLibraryStore'

/** Escape takes back the question, then the search, and only then reaches the dialog. A slash goes to the search. */
const useLibraryKeys = (search: RefObject<HTMLInputElement | null>) =>
  useEffect(() => {
    const onKeyDown = (event: KeyboardEvent) => {
      const dialog = document.activeElement?.closest('dialog')
      // Keys pressed during text composition belong to the input method. If the focus is in a
      // dialog without this search field, that dialog keeps its keys; with the focus in no dialog
      // at all, the handler goes on.
      if (event.isComposing || (dialog && !dialog.contains(search.current))) return
      // Read on each key press, so the listener needn't be registered again whenever the filter
      // changes.
      const { confirmResetId, filter } = useSampleLibraryStore.getState()
      // The order of the branches decides what Escape takes back first. A search of mere blanks
      // counts as empty, so Escape then goes on to the dialog.
      if (event.key === 'Escape' && confirmResetId) askToReset(null)
      else if (event.key === 'Escape' && filter.search.trim()) changeFilter({ search: '' })
      else if (event.key === '/' && !isEditableTarget(event.target)) search.current?.focus()
      else return
      // Reached only when the key was used. Otherwise the slash would be typed into the field just
      // focused, and Escape would close the dialog as well.
      event.preventDefault()
      event.stopPropagation()
    }
    // Listens in the capture phase, ahead of handlers on the elements inside. The removal has to
    // pass the same `true`, or the listener would stay.
    window.addEventListener('keydown', onKeyDown, true)
    return () => window.removeEventListener('keydown', onKeyDown, true)
  }, [search])

const PackGrid = ({ packs }: { packs: SamplePackSummary[] }) => {
  // Starts out true in the store, so the first render shows the loading view and not the error.
  const isLoading = useSampleLibraryStore((state) => state.isLoading)
  const shown = filterPacks(
    packs,
    useSampleLibraryStore((state) => state.filter),
  )
  // With packs already cached, a refresh leaves the grid in place.
  if (isLoading && packs.length === 0) return <ViewLoading text="Loading sample library…" />
  // An empty list after loading is taken as a failure. This has to come before the check on
  // `shown`, which is empty in that case too.
  if (packs.length === 0)
    return (
      <EmptyState
        icon={CircleAlert}
        title="The sample library could not be loaded"
        actions={<Button onClick={() => void refreshListing()}>Try Again</Button>}
      />
    )
  if (shown.length === 0)
    return (
      <EmptyState
        icon={SearchX}
        title="No matching industry packs"
        actions={<Button onClick={() => changeFilter(NO_FILTER)}>Reset Filters</Button>}
      >
        Try clearing your search or switching back to All categories.
      </EmptyState>
    )
  return (
    <div className="grid grid-cols-1 gap-3 sm:grid-cols-2 lg:grid-cols-3">
      {shown.map((pack) => (
        <PackCard key={pack.id} pack={pack} />
      ))}
    </div>
  )
}

const QuickStarts = () => {
  const quickFiles = useSampleLibraryStore((state) => state.quickFiles)
  // Shared with the pack cards, so an opening pack disables these buttons, and an opening file
  // disables the open buttons of the cards.
  const openingId = useSampleLibraryStore((state) => state.openingId)
  return (
    <div className="flex flex-1 flex-wrap items-center gap-2 text-sm">
      <span className="text-secondary">Spreadsheets & CSV Quick-Starts:</span>
      {quickFiles.map(({ id, name, type, description }) => (
        <Button
          key={id}
          size="small"
          pill
          icon={FileSpreadsheet}
          title={description}
          busy={openingId === id}
          disabled={openingId !== null && openingId !== id}
          onClick={() => void launchSample(id)}
        >
          {name} <span className="ml-0.5 font-semibold text-2xs text-muted uppercase">{type}</span>
        </Button>
      ))}
      <span className="ml-auto text-muted text-xs">100% Local · Zero Telemetry · On-Demand SQLite</span>
    </div>
  )
}

export const SampleLibraryModal = () => {
  const packs = useWorkbenchStore((state) => state.samplePacksCache)
  const close = useWorkbenchStore((state) => state.closeSampleLibrary)
  const search = useRef<HTMLInputElement>(null)
  useLibraryKeys(search)
  // The store outlives the dialog, so an unanswered reset question is dropped on closing; the
  // filter is kept for the next time.
  useEffect(() => {
    void refreshListing()
    return () => askToReset(null)
  }, [])

  return (
    <Dialog
      size="panes"
      icon={Sparkles}
      tone="warm"
      title="Sample Library"
      description="Explore ready-to-run industry workspaces — generated locally in <150ms"
      aside={
        packs.length > 0 && (
          <span className="text-muted text-sm tabular-nums max-sm:hidden">
            Created: {packs.filter(isCreated).length}/{packs.length}
          </span>
        )
      }
      closeLabel="Close Sample Library"
      line="warm"
      pinned={<PackFilterBar packs={packs} searchRef={search} />}
      footer={<QuickStarts />}
      onClose={close}
    >
      <PackGrid packs={packs} />
    </Dialog>
  )
}
