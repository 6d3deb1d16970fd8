/*
 * Brings a project file into the stores, and takes the changes back when a step fails.
 * importProject reads the file and locates its data files, then stores the backgrounds, because
 * the plan needs their ids here. The plan is made against a snapshot of what exists, and writePlan
 * carries it out. The writing steps push their reversals onto one shared undo log, which rollBack
 * runs from the end to the start. An error inside the try becomes a result with ok set to false
 * instead of a rejected promise.
 */
import { existsSync } from 'node:fs'
import type { BackgroundStore } from '@/backend/appearance/backgroundStore'
import { EMPTY_SUMMARY_COUNTS } from '@/backend/projects/format/projectDocument'
import type { SealedPayload } from '@/backend/projects/format/sealedPayload'
import type { Services } from '@/backend/services'
import type { UndoLog } from '@/backend/stores/jsonFile'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import { requiresServerCredentials } from '@/shared/connections/requiresServerCredentials'
import { isFileBasedDataSource } from '@/shared/data/dataSourceType'
import { extractErrorMessage } from '@/shared/errorMessage'
import type { ProjectImportRequest, ProjectImportResult } from '@/shared/projects/projectImport'
import { type ExistingItemsSnapshot, readExistingLibrarySnapshot } from './conflicts'
import { findDataFiles } from './findDataFiles'
import type { ProjectImportPlan } from './planImport'
import { endImport, expectImported } from './unfinishedImport'

/** Returns the images' ids here. An image that exists already is not stored twice, nor deleted by an undo. */
const importBackgrounds = async (
  store: BackgroundStore,
  { bundledBackgrounds = {} }: SealedPayload,
  undoLog: UndoLog,
) => {
  // Both the bundle's key and the image's own id lead to the local id, so an insight that refers
  // to either one is relinked by the plan.
  const ids = new Map<string, string>()
  // Registers a new image twice: with expectImported for an import that is cut off, and in the
  // undo log for one that fails.
  const expect = (id: string) => {
    expectImported([id])
    undoLog.push(() => store.delete(id))
  }
  for (const [key, image] of Object.entries(bundledBackgrounds)) {
    // If the original image is still here, the file's copy would only be worse.
    const localId = store.get(image.id)?.id ?? (await store.importFromPortableBundle(image, expect)).localId
    // Keys win over image ids, in whichever order they come. If entries a and b both hold image x
    // but get local ids 1 and 2, x stays with 1, while a leads to 1 and b to 2.
    if (!ids.has(image.id)) ids.set(image.id, localId)
    ids.set(key, localId)
  }
  return ids
}

/**
 * No other request runs between the steps after the insights. A connection is written after everything that belongs to it,
 * so that a kill never leaves one without, and the next start removes what has none. The step that can't be undone comes last.
 */
const writePlan = async (services: Services, plan: ProjectImportPlan, undoLog: UndoLog): Promise<void> => {
  const { connectionStore, insightStore, libraryStore, savedQueryStore, worksheetStore } = services
  // A profile that a merge updates was here before, so it must not be listed as something this
  // import brought.
  expectImported(plan.connections.flatMap(({ existing, profile }) => (existing ? [] : [profile.id])))
  for (const workbook of plan.worksheets) {
    // The call returns what stood under this id, and the undo puts that back through the same
    // call.
    const before = await worksheetStore.exchange(workbook.id, workbook)
    undoLog.push(() => worksheetStore.exchange(workbook.id, before))
  }
  const queriesBefore = await savedQueryStore.importAll(plan.savedQueries)
  undoLog.push(() => savedQueryStore.takeBack(queriesBefore))
  const insightsBefore = await insightStore.importAll(plan.insights)
  undoLog.push(() => insightStore.takeBack(insightsBefore))
  // Without groups there are no assignments either, since the plan drops those whose group it
  // doesn't have.
  if (plan.libraryGroups.length > 0) {
    // Must be read before importBatch, because the undo restores the whole library from it.
    const library = libraryStore.getAllSnapshot()
    libraryStore.importBatch({
      groups: plan.libraryGroups,
      assignments: plan.libraryAssignments,
      mode: plan.mode,
    })
    undoLog.push(() => libraryStore.restoreAllSnapshot(library))
  }
  connectionStore.importAll(plan.profiles, undoLog)
  endImport()
  // Covers fresh profiles as well as merged ones whose route to the server has changed.
  await connectionStore.forgetSecrets(
    plan.connections.flatMap(({ keepsSecrets, profile }) => (keepsSecrets ? [] : [profile.id])),
  )
}

/** Undoes as much as it can, and returns whether that was everything. */
const rollBack = async (undoLog: UndoLog): Promise<boolean> => {
  let isClean = true
  // Later steps can build on earlier ones, so the last is undone first. An undo that throws
  // doesn't stop the rest.
  for (const undo of undoLog.toReversed()) {
    try {
      await undo()
    } catch (error) {
      console.warn('A step of a failed import could not be taken back.', error)
      isClean = false
    }
  }
  return isClean
}

const failure = (error: string): ProjectImportResult => ({
  ok: false,
  error,
  importedConnectionIds: [],
  primaryConnectionId: null,
  connections: [],
  summaryCounts: EMPTY_SUMMARY_COUNTS,
  remappedFavoritesByConnection: {},
  remappedTableViewPrefs: [],
  connectionsRequiringCredentials: [],
  connectionsMissingFiles: [],
})

const success = ({ profiles, ...plan }: ProjectImportPlan): ProjectImportResult => {
  const idsOf = (chosen: ConnectionProfile[]) => chosen.map(({ id }) => id)
  const lacksFile = ({ type, filePath = '' }: ConnectionProfile) =>
    isFileBasedDataSource(type) && !existsSync(filePath)
  // The primary connection is the first that isn't a sample: a sample followed by "Sales" gives
  // "Sales", a sample alone gives the sample, and no profiles give null.
  return {
    ok: true,
    importedConnectionIds: idsOf(profiles),
    primaryConnectionId: (profiles.find(({ isSample }) => !isSample) ?? profiles[0])?.id ?? null,
    connections: profiles,
    summaryCounts: plan.summaryCounts,
    remappedFavoritesByConnection: plan.favoritesByConnection,
    remappedTableViewPrefs: plan.tableViewPrefs,
    connectionsRequiringCredentials: idsOf(profiles.filter(requiresServerCredentials)),
    connectionsMissingFiles: idsOf(profiles.filter(lacksFile)),
  }
}

/** The file is read anew: it may have changed since it was inspected. */
export const importProject = async (
  services: Services,
  request: ProjectImportRequest,
): Promise<ProjectImportResult> => {
  const file = await services.worksheetStore.readProject(request.filePath)
  if (!file.ok) return failure(file.error)
  const { payload, exportedAt } = file.project
  const dataFiles = await findDataFiles(file.filePath, payload.connections, request.relinkedFilePaths)

  // As the first entry, endImport runs last in a rollback, after the imported items have been
  // taken back.
  const undoLog: UndoLog = [endImport]
  // Names the stage for the error message. It changes once the backgrounds are in, and again if
  // the rollback is incomplete.
  let preface = 'Failed to import bundled custom backgrounds'
  let existing: ExistingItemsSnapshot
  let plan: ProjectImportPlan
  try {
    const customBackgroundIdMap = await importBackgrounds(services.backgroundStore, payload, undoLog)
    preface = 'Import failed and was rolled back cleanly'
    const options = {
      mode: request.conflictMode ?? 'copy',
      exportedAt,
      now: new Date().toISOString(),
      dataFiles,
      relinkedFilePaths: request.relinkedFilePaths,
      customBackgroundIdMap,
      keptItemIds: request.keptItemIds,
    }
    // Read before writePlan changes anything. The loop after the try still needs these old times.
    existing = await readExistingLibrarySnapshot(services)
    plan = await services.worksheetStore.planImport(payload, existing, options)
    // At this point only backgrounds have been written. The caller can repeat the request with
    // keptItemIds, which skips this check.
    if (plan.newerHere.length > 0) {
      await rollBack(undoLog)
      return { ...failure('The project holds older versions of your saved work.'), newerHere: plan.newerHere }
    }
    await writePlan(services, plan, undoLog)
  } catch (error) {
    if (!(await rollBack(undoLog)))
      preface = 'Import failed, and some of its changes could not be rolled back'
    return failure(`${preface}: ${extractErrorMessage(error)}`)
  }
  // Passes the time that the replaced workbook had before the import, or undefined for a workbook
  // that is new here.
  for (const { id } of plan.worksheets)
    await services.worksheetStore.keepNewerDraft(id, existing.worksheets.get(id)?.updatedAt)
  return success(plan)
}
