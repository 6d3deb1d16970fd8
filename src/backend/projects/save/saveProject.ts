/*
 * Saves the chosen connections and the work that belongs to them as one project file. saveProject
 * settles the connections, the name and the path, builds an outline, loads the full items, has
 * writeProject produce the bytes, and replaces the target as its last step. Because the checks
 * come before that step, a refusal does not change an existing file. saveProjectAs turns whatever
 * is thrown on the way into a result with an error message.
 */
import { randomUUID } from 'node:crypto'
import { basename, dirname, resolve } from 'node:path'
import { providerSecretKey } from '@/backend/ai/providerSecretKey'
import { replaceFile } from '@/backend/exports/replaceFile'
import { isPresent } from '@/backend/projects/format/portableValues'
import { PROJECT_MAX_JSON_BYTES } from '@/backend/projects/format/projectDocument'
import { pickSaveProjectPath } from '@/backend/projects/projectDialogs'
import { PROJECT_TOO_LARGE } from '@/backend/projects/read/validateProject'
import type { Services } from '@/backend/services'
import type { SealedWorkbook } from '@/backend/worksheets/sealedWorkbook'
import type { Desktop } from '@/desktop/desktop'
import { AI_CLOUD_PROVIDER_IDS } from '@/shared/ai/aiConfig'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import { extractErrorMessage } from '@/shared/errorMessage'
import type { ProjectSaveResult, SaveProjectRequest } from '@/shared/projects/projectExport'
import type { ProjectOptions } from '@/shared/projects/projectInspection'
import { trimmed } from '@/shared/storedValues'
import { readOptions, readSavedWork } from './buildPayload'
import { measureWorkbooks } from './measureWorkbooks'
import type { KnownSecretsForAudit } from './secretAudit'

/**
 * Gathers the values that must not turn up in the file: tunnel key paths, stored secrets of the
 * exported connections and the AI provider keys. User names go into a list of their own, so the
 * audit can treat them differently. Entries that are not set are filtered out.
 */
const collectKnownSecretsForNegativeAudit = async (
  { connectionStore, secretStore }: Services,
  profiles: ConnectionProfile[],
): Promise<KnownSecretsForAudit> => {
  const secrets: unknown[] = profiles.map(({ sshTunnel }) => sshTunnel?.privateKeyPath)
  for (const { id } of profiles) secrets.push(...Object.values(await connectionStore.getSecrets(id)))
  for (const provider of AI_CLOUD_PROVIDER_IDS)
    secrets.push(await secretStore.getSecret(providerSecretKey(provider)))
  return {
    knownSecrets: secrets.filter(isPresent),
    connectionUsernames: profiles
      .flatMap(({ username, sshTunnel }) => [username, sshTunnel?.username])
      .filter(isPresent),
  }
}

/**
 * A size equal to the limit still passes. The advice is added only while rows are included, since
 * otherwise there is no box left to uncheck.
 */
const assertSize = (bytes: number, { includeWorksheetSnapshots }: ProjectOptions): void => {
  if (bytes <= PROJECT_MAX_JSON_BYTES) return
  const advice = ' Uncheck "Include cached database row snapshots in Worksheets" to leave their rows out.'
  throw new Error(PROJECT_TOO_LARGE + (includeWorksheetSnapshots ? advice : ''))
}

const saveProject = async (
  desktop: Desktop,
  services: Services,
  request: SaveProjectRequest,
): Promise<ProjectSaveResult> => {
  const stored = await services.connectionStore.list()
  // Follows the order of the request, drops repeated IDs and skips unknown ones: f, c, f, gone
  // gives f, c. readSavedWork relies on distinct profiles.
  const profiles = [...new Set(request.connectionIds)].flatMap(
    (id) => stored.find((own) => own.id === id) ?? [],
  )
  if (!profiles[0]) return { ok: false, error: 'Select at least one connection to include in the project.' }
  const name = trimmed(request.name) || trimmed(profiles[0].name) || 'Untitled Project'
  // The dialog opens only if the request brings no path. Closing it is reported as canceled and
  // not as an error.
  const chosen = trimmed(request.filePath) || (await pickSaveProjectPath(desktop, name))
  if (!chosen) return { ok: false, canceled: true }
  // Made absolute because its folder serves as projectDir for the file hints.
  const filePath = resolve(chosen)

  const ids = profiles.map(({ id }) => id)
  const options = readOptions(request)
  const outline = await (await readSavedWork(services, request))(profiles, {
    ...options,
    projectDir: dirname(filePath),
  })
  // Checks the workbooks by their measured size, before they are loaded into memory.
  assertSize(await measureWorkbooks(services, outline.worksheets, options), options)
  const worksheets: SealedWorkbook[] = []
  const damagedWorksheets: string[] = []
  for (const { id, name } of outline.worksheets) {
    // Without a result the worksheet counts as damaged: its name goes into the reply, and the
    // export continues with the others.
    const workbook = await services.worksheetStore.getPortable(id, options.includeWorksheetSnapshots)
    if (workbook) worksheets.push(workbook)
    else damagedWorksheets.push(name)
  }
  // The full queries, insights and workbooks replace the summaries of the outline. The collected
  // secrets go along for the audit, whose findings end the save here.
  const { bytes, summaryCounts, contentHash } = await services.worksheetStore.writeProject(
    {
      projectId: randomUUID(),
      name,
      description: trimmed(request.description) || undefined,
      options,
      payload: {
        ...outline,
        savedQueries: await services.savedQueryStore.listWritten(ids),
        insights: await services.insightStore.listWritten(ids),
        worksheets,
      },
    },
    await collectKnownSecretsForNegativeAudit(services, profiles),
  )
  // The first check covered the workbooks alone; this one covers the finished file with its
  // queries, insights and images.
  assertSize(bytes.length, options)
  const bytesWritten = await replaceFile(filePath, (file) => file.writeFile(bytes))
  const fileName = basename(filePath)
  return { ok: true, filePath, fileName, bytesWritten, summaryCounts, contentHash, damagedWorksheets }
}

/** Whatever fails, a file that was at the path stays as it was. */
export const saveProjectAs = (
  desktop: Desktop,
  services: Services,
  request: SaveProjectRequest,
): Promise<ProjectSaveResult> =>
  saveProject(desktop, services, request).catch((error) => ({
    ok: false,
    error: extractErrorMessage(error),
  }))
