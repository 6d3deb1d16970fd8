/*
 * Lets the user name a project, choose what goes into it and save it. beginForm seeds the form
 * from the stores, and each change of the choice asks for a new export preview, whose counts and
 * size feed the sections below. Saving sends the same choice together with the name, so the
 * preview and the file start from one request. Success goes to the parent through onSaved; a
 * failure is shown at the bottom of the form.
 */
import { Package, Save, ShieldCheck } from 'lucide-react'
import { useState } from 'react'
import { useShallow } from 'zustand/react/shallow'
import { ProjectFailure, ProjectFigures, ProjectSection, SandboxNote } from '@/frontend/projects/ProjectParts'
import { readPortablePreferences } from '@/frontend/projects/projectPreferences'
import { countTableViews, formatByteSize, joinFacts, listFirstThree } from '@/frontend/projects/projectTexts'
import { workbench } from '@/frontend/shell/workbench'
import { holdsUnsavedWork } from '@/frontend/state/workbench/tabs/collectDirtyTabs'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Callout } from '@/frontend/ui/Callout'
import { Checkbox } from '@/frontend/ui/Checkbox'
import { Field } from '@/frontend/ui/Field'
import { Dialog } from '@/frontend/ui/overlay/Dialog'
import { Pill } from '@/frontend/ui/Pill'
import { TextField } from '@/frontend/ui/TextField'
import { APP_BRANDING } from '@/shared/app/branding'
import { countOf } from '@/shared/counts'
import { isFileBasedDataSource } from '@/shared/data/dataSourceType'
import { extractErrorMessage } from '@/shared/errorMessage'
import type { ProjectSummaryCounts, SavedProject } from '@/shared/projects/projectExport'
import { sanitizeProjectFileName } from '@/shared/projects/projectFile'
import { ConnectionChoice } from './ConnectionChoice'
import { pickInitialConnection, useExportPreview } from './saveChoices'

const DEFAULT_NAME = `${APP_BRANDING.productName} Project`

const UnsavedNotice = () => {
  // The selector builds a new array on each run. useShallow compares the titles one by one, so the
  // notice renders again only when a title or its place changes, not at every store update.
  const titles = useWorkbenchStore(
    useShallow((state) =>
      state.workspaceTabs.filter((tab) => holdsUnsavedWork(tab, state)).map(({ title }) => title),
    ),
  )
  if (titles.length === 0) return null
  return (
    <Callout
      kind="warning"
      title={`${countOf(titles.length, 'open tab has', 'open tabs have')} unsaved changes (${listFirstThree(titles)}).`}
    >
      Save them first if you want your latest edits included in this project file.
    </Callout>
  )
}

/**
 * The part of the form's choice that the user can edit. The state also holds the favorites and
 * table view preferences from beginForm, which have no control here.
 */
interface PortabilityChoice {
  connectionIds: string[]
  includeWorksheetSnapshots: boolean
  includeCustomBackgrounds: boolean
}

interface PortabilityOptionsProps {
  choice: PortabilityChoice
  /**
   * Undefined before the first preview arrives and after a failed one; the row for custom
   * backgrounds is then hidden.
   */
  counts: ProjectSummaryCounts | undefined
  /**
   * Takes only the changed fields; the form merges them into the rest of its choice.
   */
  onChange: (patch: Partial<PortabilityChoice>) => void
}

const PortabilityOptions = ({ choice, counts, onChange }: PortabilityOptionsProps) => {
  // Filters outside the selector: the store hands over its own connections array, while filtering
  // inside would return a new array each time and defeat the comparison of results. Only ticked,
  // file-based connections that are not samples are named in the callout.
  const localFiles = useWorkbenchStore((state) => state.connections)
    .filter(
      ({ id, type, isSample }) =>
        choice.connectionIds.includes(id) && isFileBasedDataSource(type) && !isSample,
    )
    .map(({ name }) => name)
  // An empty string when the size is missing or zero, so the pill then shows just the number of
  // images.
  const imageSize = formatByteSize(counts?.customBackgroundsEstimatedBytes)
  return (
    <ProjectSection title="Portability Options">
      <Checkbox
        checked={choice.includeWorksheetSnapshots}
        onChange={(includeWorksheetSnapshots) => onChange({ includeWorksheetSnapshots })}
        hint="Uncheck if your worksheets contain sensitive data — formulas, formatting, headers, and SQL bindings are still preserved so recipients can click Refresh after signing in."
      >
        Include cached database row snapshots in Worksheets
      </Checkbox>
      {counts?.customBackgrounds && (
        <div className="flex items-start justify-between gap-3">
          <Checkbox
            checked={choice.includeCustomBackgrounds}
            onChange={(includeCustomBackgrounds) => onChange({ includeCustomBackgrounds })}
            hint="Compressed locally to ≤ 1920px JPEG with EXIF metadata stripped. Bundled curated & seasonal scenes add 0 bytes."
          >
            Include custom background images (compressed)
          </Checkbox>
          <Pill tone="neutral" className="shrink-0 tabular-nums">
            {joinFacts(countOf(counts.customBackgrounds, 'image'), imageSize && `~${imageSize}`)}
          </Pill>
        </div>
      )}
      <div className="mt-1.5 grid gap-2 text-sm">
        {localFiles.length > 0 && (
          <Callout kind="info">
            Local file sources ({listFirstThree(localFiles)}) save a portable filename &amp; relative path
            hint — not raw OS paths or data bytes. Keep the file beside this .omproj or click Locate File…
            when opening on another computer.
          </Callout>
        )}
        <Callout kind="success" icon={ShieldCheck} title="Zero-Credentials Guarantee:">
          Usernames, passwords, SSH credentials, and AI API keys are never included in .omproj files.
          Recipients will sign in locally using their own OS Keychain / Credential Manager.
        </Callout>
        <SandboxNote />
      </div>
    </ProjectSection>
  )
}

/**
 * Builds the first state when the form mounts. It reads the store once without subscribing, so a
 * later change of the active connection doesn't overwrite what the user has chosen. Favorites and
 * table view preferences are likewise those of the moment the form opened.
 */
const beginForm = () => {
  const { connections, activeConnectionId } = useWorkbenchStore.getState()
  // Undefined only when there are no connections. The form then starts with the default name and
  // an empty selection, which keeps the submit button disabled.
  const first = pickInitialConnection(connections, activeConnectionId)
  return {
    name: first?.name || DEFAULT_NAME,
    choice: {
      connectionIds: first ? [first.id] : [],
      includeWorksheetSnapshots: true,
      includeCustomBackgrounds: true,
      ...readPortablePreferences(),
    },
  }
}

export const SaveForm = ({
  onSaved,
  onClose,
}: {
  onSaved: (saved: SavedProject) => void
  onClose: () => void
}) => {
  // The choice is an object of its own beside the name because useExportPreview compares requests
  // by identity. Typing a name passes the same choice object on and so starts no new preview;
  // folding the name into it would request one at each keystroke.
  const [{ name, choice }, setForm] = useState(beginForm)
  const [isSaving, setIsSaving] = useState(false)
  const [error, setError] = useState('')
  const { preview, isLoading } = useExportPreview(choice)
  const counts = preview?.summaryCounts
  // Creates a new choice object, which is what makes the preview reload. It spreads the choice of
  // this render, so fields that change together belong in one patch.
  const choose = (patch: Partial<PortabilityChoice>) => setForm({ name, choice: { ...choice, ...patch } })

  const save = async () => {
    setIsSaving(true)
    // Removes the message of an earlier attempt, so it doesn't stand beside the new one while that
    // runs.
    setError('')
    // A rejected call becomes the same shape as a reported failure. Without the catch, the lines
    // below would be skipped and the dialog would stay busy. A name of nothing but spaces falls
    // back to the default.
    const result = await workbench.project
      .saveProjectAs({ ...choice, name: name.trim() || DEFAULT_NAME })
      .catch((thrown) => ({ ok: false, error: extractErrorMessage(thrown) }) as const)
    setIsSaving(false)
    // There are three outcomes: success goes to the parent, a result with an error key shows its
    // message or the general text if that is empty, and a result with neither leaves the form open
    // without a message.
    if (result.ok) onSaved(result)
    else if ('error' in result) setError(result.error || 'Could not save the project file.')
  }

  // Until counts exist, the figures get just the number of ticked connections, which the form
  // knows by itself.
  return (
    <Dialog
      size="tall"
      icon={Package}
      title="Save Project As…"
      description="Package connections, queries, insights & worksheets into a portable .omproj file"
      closeLabel="Close save project modal"
      busy={isSaving}
      footer={<span className="text-muted text-sm">Format: {DEFAULT_NAME} (.omproj · JSON)</span>}
      submit={{
        label: isSaving ? 'Saving…' : 'Save Project As…',
        icon: Save,
        disabled: choice.connectionIds.length === 0,
        run: () => void save(),
      }}
      onClose={onClose}
    >
      <div className="grid grid-cols-1 gap-3.5">
        <Field
          label="Project Name"
          hint={
            <>
              Saved as: <span className="font-mono">{sanitizeProjectFileName(name)}</span>
            </>
          }
        >
          <TextField value={name} placeholder={DEFAULT_NAME} onChange={(name) => setForm({ name, choice })} />
        </Field>
        <UnsavedNotice />
        <ConnectionChoice
          selectedIds={choice.connectionIds}
          counts={preview?.perConnectionCounts}
          isLoading={isLoading}
          onChange={(connectionIds) => choose({ connectionIds })}
        />
        <ProjectSection
          title="Included in This Project"
          aside={
            isLoading ? 'Calculating…' : preview && `Est. size: ~${formatByteSize(preview.estimatedBytes)}`
          }
        >
          <div className="overflow-hidden rounded-lg border border-line">
            <ProjectFigures counts={counts ?? { connections: choice.connectionIds.length }} />
          </div>
          {counts && counts.tableViewPrefs > 0 && (
            <p className="text-muted text-sm">Also includes {countTableViews(counts.tableViewPrefs)}.</p>
          )}
        </ProjectSection>
        <PortabilityOptions choice={choice} counts={counts} onChange={choose} />
        {error && <ProjectFailure>{error}</ProjectFailure>}
      </div>
    </Dialog>
  )
}
