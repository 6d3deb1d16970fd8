/*
 * Shows the dialog that inspects a project file and lets the user confirm its import. The work
 * itself happens in the object from createProjectOpening, whose store holds the current step, the
 * inspection and the user's choices; this component draws that state and passes clicks back. On
 * mounting, start either inspects the given file or asks for one, and the result leads to a
 * refusal or to a summary with import choices. On unmounting, leave withdraws a file question that
 * is still open.
 */
import { FolderOpen, PackageOpen, ShieldCheck } from 'lucide-react'
import { useEffect, useState } from 'react'
import { useStore } from 'zustand'
import { Callout } from '@/frontend/ui/Callout'
import { Dialog } from '@/frontend/ui/overlay/Dialog'
import { Spinner } from '@/frontend/ui/Spinner'
import { Truncate } from '@/frontend/ui/Truncate'
import { APP_BRANDING } from '@/shared/app/branding'
import type { ProjectInspection } from '@/shared/projects/projectInspection'
import { ConflictChoice, MissingFiles, RoleNote } from './open/ImportChoices'
import { ProjectCard } from './open/ProjectCard'
import { createProjectOpening, type OpeningHost } from './open/projectOpening'
import { ProjectFailure, SandboxNote } from './ProjectParts'
import { formatByteSize, joinFacts } from './projectTexts'

const { productName } = APP_BRANDING

/**
 * An unparsable timestamp gives an empty string, because formatting it would put the words
 * “Invalid Date” on screen. A valid one is written in the user's locale and time zone.
 */
const formatExportedDate = (iso: string): string =>
  Number.isNaN(Date.parse(iso))
    ? ''
    : new Date(iso).toLocaleDateString(undefined, { month: 'short', day: 'numeric', year: 'numeric' })

/**
 * Before there is a file name the dialog shows a general sentence. A refused file has no project
 * to read, so its export date and app version are left blank and the name and size are what
 * remain.
 */
const describeFile = (inspection: ProjectInspection | null): string => {
  if (!inspection?.fileName) return 'Inspect and import a portable .omproj workspace'
  const project = inspection.ok ? inspection.project : undefined
  const date = project && formatExportedDate(project.exportedAt)
  return joinFacts(
    inspection.fileName,
    date && `Exported ${date}`,
    project && `v${project.appVersion}`,
    formatByteSize(inspection.fileSizeBytes),
  )
}

/**
 * Only UNSUPPORTED_VERSION has its own title; each other code, READ_ERROR included, shares the
 * general one. The fallback uses || so that an empty error text is replaced as well.
 */
const Refusal = ({ errorCode, error, filePath }: Extract<ProjectInspection, { ok: false }>) => (
  <Callout
    kind="error"
    title={
      errorCode === 'UNSUPPORTED_VERSION'
        ? `This project was created by a newer version of ${productName}`
        : 'This project file appears damaged or invalid and cannot be imported'
    }
  >
    <p className="mt-0.5 line-clamp-6">
      {error || 'The selected file could not be validated as a valid .omproj project.'}
    </p>
    {filePath && <p className="mt-1.5 font-mono text-secondary text-xs">{filePath}</p>}
  </Callout>
)

interface OpenProjectModalProps extends OpeningHost {
  /** A file to inspect at once, in place of asking for one. */
  initialFilePath: string | null
}

/** Shows what a project file holds, and imports it when the user confirms. Open while it is mounted. */
export const OpenProjectModal = ({ initialFilePath, ...host }: OpenProjectModalProps) => {
  // The lazy initializer makes one opening per mount, so its store survives renders. It keeps the
  // host callbacks of the first render; callbacks passed later don't reach it.
  const [opening] = useState(() => createProjectOpening(host))
  const { work, inspection, conflictMode, relinkedPaths, importError } = useStore(opening.store)
  // The void matters: an effect may return only a cleanup function, and start can return a
  // promise. A changed initialFilePath runs start again on the same opening.
  useEffect(() => void opening.start(initialFilePath), [opening, initialFilePath])
  // Kept apart from the effect above so that a new initialFilePath doesn't trigger leave.
  useEffect(() => opening.leave, [opening])

  const isLoading = work === 'picking' || work === 'inspecting'
  // Hides the earlier inspection while another file is being picked or inspected, which also
  // disables the submit button. During an import the inspection stays visible. On the first
  // render, before start has run, work and inspection are both null, so the spinner shows then
  // too.
  const shown = isLoading ? null : inspection
  return (
    <Dialog
      size="tall"
      icon={PackageOpen}
      title={`Open ${productName} Project`}
      description={<Truncate>{describeFile(inspection)}</Truncate>}
      closeLabel="Close open project modal"
      busy={work === 'importing'}
      footer={
        <span className="text-muted text-sm">
          {inspection?.ok ? 'Nothing is modified until you confirm.' : `${productName} Project (.omproj)`}
        </span>
      }
      submit={
        shown?.ok === false
          ? { label: 'Choose Another File…', icon: FolderOpen, run: () => void opening.pick() }
          : {
              label: work === 'importing' ? 'Importing…' : 'Open Project',
              icon: PackageOpen,
              disabled: !shown,
              // Confirm handles its own failures and puts them in importError, so its promise can
              // be dropped here.
              run: () => void opening.confirm(),
            }
      }
      onClose={host.onClose}
    >
      {!shown && (
        <p role="status" className="flex h-40 items-center justify-center gap-2.5 text-secondary">
          <Spinner className="size-4 text-accent" />
          {work === 'picking' ? 'Choose a .omproj project file…' : 'Inspecting project file…'}
        </p>
      )}
      {shown?.ok === false && <Refusal {...shown} />}
      {shown?.ok && (
        <div className="grid grid-cols-1 gap-3.5">
          {shown.integrityStatus === 'modified' && (
            <Callout kind="warning" title={`This project file was edited outside ${productName}`}>
              <p>Verify the contents below before opening. You can still import it safely once confirmed.</p>
            </Callout>
          )}
          <ProjectCard
            project={shown.project}
            isVerified={shown.integrityStatus === 'verified'}
            relinkedPaths={relinkedPaths}
          />
          <Callout
            kind="success"
            icon={ShieldCheck}
            title="0 credentials stored — you’ll sign in locally on this computer."
          >
            This project file contains no usernames, passwords, SSH keys, or AI API keys.
          </Callout>
          {shown.conflicts.hasConflicts && (
            <ConflictChoice
              connections={shown.project.connections}
              mode={conflictMode}
              onChange={opening.setConflictMode}
            />
          )}
          <MissingFiles
            localFiles={shown.localFiles}
            relinkedPaths={relinkedPaths}
            onLocate={(file) => void opening.locate(file)}
          />
          <RoleNote counts={shown.project.summaryCounts} />
          <SandboxNote />
          {importError && <ProjectFailure>{importError}</ProjectFailure>}
        </div>
      )}
    </Dialog>
  )
}
