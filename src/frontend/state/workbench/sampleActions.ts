/*
 * Opens, lists and resets the sample databases. Both ways of opening bring their answer into one
 * shape and go through launch, which asks whether the workspace may be left, takes a turn and
 * loads the sample; enter then swaps the workspace and fills it. A launch that has lost its turn
 * to a later one changes nothing more on the screen but its own passing message. A reset takes
 * another path and touches the workspace only if its sample is the active connection.
 */
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { useOnboardingStore } from '@/frontend/onboarding/onboardingStore'
import { attempt, reportFailure, showPassingToast, showToast } from '@/frontend/shell/toasts'
import { workbench } from '@/frontend/shell/workbench'
import { useWorksheetStore } from '@/frontend/worksheets/worksheetStore'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import type { SchemaCatalog } from '@/shared/data/schemaCatalog'
import { ZOZORUD_CONNECTION_ID, ZOZORUD_PACK_ID } from '@/shared/samples/zozorUdIds'
import type { ActionGroup } from './actionGroup'
import { expectConnection, mayLeaveWorkspace, takeTurn } from './connections/connectionChange'
import { loadConnectionItems } from './connections/loadConnectionItems'
import { resetWorkspace } from './connections/resetWorkspace'
import { type SampleStarter, starterOf, withStarter, ZOZORUD_STARTER } from './sampleStarter'
import { reloadTables } from './tableGrid/reloadTables'
import { drawSalesCanvas } from './wizard/salesCanvas'
import type { SampleActions } from './workbenchActions'

interface OpenedSample {
  profile: ConnectionProfile
  catalog: SchemaCatalog
  isZozorUd: boolean
  starter: SampleStarter
  elapsedMs: number
}

export const createSampleActions: ActionGroup<SampleActions> = (set, get) => {
  const enter = async (
    { profile, catalog, isZozorUd, starter, elapsedMs }: OpenedSample,
    show: ReturnType<typeof expectConnection>,
  ) => {
    show(() => {
      const next = { kind: 'live', connectionId: profile.id, catalog } as const
      resetWorkspace(next, set, get, { sampleLibraryOpen: false })
      // Has to follow the reset: the starter is placed among the SQL tabs that the reset leaves.
      set((state) => withStarter(state, starter))
    })
    // None of these needs the result of another, so they run together. The success message waits
    // for them all, and a failure here is reported by launch, with the new workspace already in
    // place.
    await Promise.all([
      drawSalesCanvas(catalog, set, get),
      get().refreshConnections(),
      loadConnectionItems(profile.id, get),
    ])
    if (isZozorUd) useOnboardingStore.getState().completeChecklistStep('open_zozorud')
    // Number drops a trailing zero: 812.44 is shown as 812.4ms, and 12.04 as 12ms. A time of 0
    // means that none is known and leaves the text out.
    const time = elapsedMs > 0 ? ` (${Number(elapsedMs.toFixed(1))}ms)` : ''
    showToast(`Opened ${profile.name}${time}`, 'success')
  }

  const launch = async (open: () => Promise<OpenedSample>, failure: string) => {
    // One map serves both calls of mayLeave, so the second has at hand what the first put into it.
    const givenUp = new Map<string, unknown>()
    const mayLeave = () => mayLeaveWorkspace('Opening the sample', set, get, givenUp)
    if (!(await mayLeave())) return
    // The turn is taken after the user has agreed. A refused launch therefore doesn't disturb a
    // connection that is being made.
    const isLatest = takeTurn()
    const show = expectConnection(get)
    set({ connectingId: null, catalogLoading: true })
    // Making a sample takes a while, and commands and menus show no progress of their own.
    const closeMessage = showPassingToast('Opening the sample…')
    try {
      const sample = await open()
      // Opening takes time, and the user may have begun new work meanwhile, so the question is put
      // again. An answer takes time as well, hence the check of the turn on both sides of it.
      if (isLatest() && (await mayLeave()) && isLatest()) await enter(sample, show)
    } catch (error) {
      if (isLatest()) reportFailure(error, failure)
    } finally {
      closeMessage()
      // A later attempt may still be loading and relies on this flag, so a launch that was
      // overtaken leaves it alone. Its message, though, is its own and is closed in any case.
      if (isLatest()) set({ catalogLoading: false })
    }
  }

  return {
    openSampleZozorUd: () =>
      launch(async () => {
        const { profile, catalog } = await workbench.connections.openSampleZozorUd()
        // No time comes with this answer, and 0 keeps it out of the message.
        return { profile, catalog, isZozorUd: true, starter: ZOZORUD_STARTER, elapsedMs: 0 }
      }, 'Failed to open ZozorUD'),

    launchSamplePack: (packId) =>
      launch(async () => {
        const { profile, catalog, summary, elapsedMs } = await workbench.samples.open(packId)
        // Either id is enough. The sample then gets the same starter and completes the same
        // onboarding step as when it is opened by openSampleZozorUd.
        const isZozorUd = packId === ZOZORUD_PACK_ID || profile.id === ZOZORUD_CONNECTION_ID
        const starter = isZozorUd ? ZOZORUD_STARTER : starterOf(summary.name, catalog)
        return { profile, catalog, isZozorUd, starter, elapsedMs }
      }, 'Failed to open sample workspace'),

    openSampleLibrary: () => set({ sampleLibraryOpen: true }),
    closeSampleLibrary: () => set({ sampleLibraryOpen: false }),

    loadSamplePacksCache: async () => {
      try {
        const listing = await workbench.samples.list(get().activeConnectionId ?? undefined)
        set({ samplePacksCache: listing.packs })
        return listing
      } catch {
        // If the listing fails, the packs listed last still fill the library. Quick files aren't
        // cached, so there are none.
        return { packs: get().samplePacksCache, quickFiles: [] }
      }
    },

    resetSamplePack: (packId) =>
      attempt('Failed to reset sample workspace', async () => {
        const { profile, catalog } = await workbench.samples.reset(packId)
        await get().refreshConnections()
        // Looked up after the waiting, because the user may have gone to another connection by
        // now. In that case only the list of connections is refreshed.
        if (get().activeConnectionId === profile.id) {
          get().applyCatalogUpdate(catalog)
          await loadConnectionItems(profile.id, get)
          // What is open was read before the reset. It is read again once the new catalog is in
          // place.
          await Promise.all([
            useInsightsStore.getState().showStored(profile.id, catalog.dialect),
            useWorksheetStore.getState().showStored(),
            reloadTables(set, get),
          ])
        }
        showToast(`Reset ${profile.name} to factory defaults`, 'success')
      }),
  }
}
