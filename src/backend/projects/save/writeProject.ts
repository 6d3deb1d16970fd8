/*
 * Turns the content of a project into the bytes of its file, and returns them with the counts and
 * the hash that were written into it. The payload is unsealed, counted and hashed, then wrapped
 * into a document that must pass two checks before it is encoded.
 */
import {
  computeProjectContentHash,
  computeProjectSummaryCounts,
  type ProjectFileDocument,
} from '@/backend/projects/format/projectDocument'
import { type SealedPayload, unsealLists } from '@/backend/projects/format/sealedPayload'
import { findRefusal } from '@/backend/projects/read/validateProject'
import { unseal } from '@/backend/worksheets/sealedWorkbook'
import type { ProjectSummaryCounts } from '@/shared/projects/projectExport'
import { describeProject, serializeProject } from './buildPayload'
import { assertNoSecrets, type KnownSecretsForAudit } from './secretAudit'

type ProjectContent = Pick<ProjectFileDocument, 'projectId' | 'name' | 'description' | 'options'> & {
  payload: SealedPayload
}

interface WrittenProject {
  bytes: Uint8Array
  summaryCounts: ProjectSummaryCounts
  contentHash: string
}

/** The content of a project file. Throws if it would tell a secret, or be refused on the other machine. */
export const writeProject = (content: ProjectContent, secrets: KnownSecretsForAudit): WrittenProject => {
  // The worksheets are unsealed one by one and placed after the spread, so they replace whatever
  // the spread brings under that name.
  const payload = { ...unsealLists(content.payload), worksheets: content.payload.worksheets.map(unseal) }
  const summaryCounts = computeProjectSummaryCounts(payload)
  const contentHash = computeProjectContentHash(payload)
  const project = describeProject({ ...content, summaryCounts, contentHash, payload })
  assertNoSecrets(project, secrets)
  // The check comes from the reading side, so a file that an import would refuse isn't written.
  const refusal = findRefusal(project)
  if (refusal) throw new Error(refusal)
  return { bytes: new TextEncoder().encode(serializeProject(project)), summaryCounts, contentHash }
}
