/*
 * Provides the parts of the import dialog that depend on what the inspection found: how to treat
 * items that already exist, which data files to locate, and a note on content the current role
 * hides. The choices are controlled from outside: the current mode and located paths come in as
 * props and changes go out through callbacks. MissingFiles and RoleNote decide for themselves
 * whether to render, while ConflictChoice relies on its caller for that.
 */
import { FolderSearch } from 'lucide-react'
import { ProjectSection } from '@/frontend/projects/ProjectParts'
import { formatByteSize } from '@/frontend/projects/projectTexts'
import { useRoleStore } from '@/frontend/roles/roleStore'
import { Button } from '@/frontend/ui/Button'
import { Callout } from '@/frontend/ui/Callout'
import { RadioGroup } from '@/frontend/ui/RadioGroup'
import { Truncate } from '@/frontend/ui/Truncate'
import { countOf } from '@/shared/counts'
import type { ProjectSummaryCounts } from '@/shared/projects/projectExport'
import type { ProjectImportMode } from '@/shared/projects/projectImport'
import type { InspectedConnection, LocalFileResolution } from '@/shared/projects/projectInspection'

/**
 * The values are the ProjectImportMode strings that travel with the import request, and as const
 * keeps them as literals so that onChange receives a mode and not just a string. Labels and hints
 * can change freely; the values can't.
 */
const MODES = [
  {
    value: 'copy',
    label: 'Import as New Copy',
    tag: 'Recommended',
    hint: 'Creates an independent copy with fresh IDs and all internal query, insight, and worksheet links preserved. Existing local work is never modified.',
  },
  {
    value: 'merge',
    label: 'Merge / Update Existing',
    hint: 'Updates matching connections and imports new or updated queries, insights, and worksheets while preserving your saved local Keychain / Credential Manager usernames and passwords.',
  },
] as const

/**
 * Counts distinct names, not connections. Matches named Sales, Sales and HR become the set Sales,
 * HR, so others has one entry and the text says 2 matching connections; Sales twice alone gives
 * “Sales” already exists.
 */
const describeMatches = (connections: InspectedConnection[]): string => {
  const [name, ...others] = new Set(
    connections.flatMap((own) => (own.conflictKind ? [own.existingConnectionName] : [])),
  )
  // Reached when no connection has a conflict, which still leaves room for the report to flag
  // conflicts of another kind.
  if (name === undefined) return 'Matching items already exist'
  return others.length === 0
    ? `“${name}” already exists`
    : `${others.length + 1} matching connections already exist`
}

interface ConflictChoiceProps {
  connections: InspectedConnection[]
  mode: ProjectImportMode
  onChange: (mode: ProjectImportMode) => void
}

export const ConflictChoice = ({ connections, mode, onChange }: ConflictChoiceProps) => (
  <ProjectSection title="Existing Items Found on This Computer">
    <p className="wrap-anywhere">{describeMatches(connections)} on this computer. How should we import?</p>
    <RadioGroup aria-label="Conflict resolution mode" options={MODES} value={mode} onChange={onChange} />
  </ProjectSection>
)

interface MissingFilesProps {
  localFiles: LocalFileResolution[]
  /**
   * Keyed by the connection's id in the project file, the same id that each entry of localFiles
   * carries.
   */
  relinkedPaths: ReadonlyMap<string, string>
  onLocate: (file: LocalFileResolution) => void
}

export const MissingFiles = ({ localFiles, relinkedPaths, onLocate }: MissingFilesProps) => {
  // Filters by the status from the inspection, which locating a file doesn't change. A located
  // file therefore keeps its row, now with its path and a “Change…” button, and the user can pick
  // again.
  const missing = localFiles.filter(({ status }) => status === 'needs_relink')
  if (missing.length === 0) return null
  return (
    <ProjectSection title="Locate Missing Local Files" aside="Optional — you can also relink later">
      <ul className="divide-y divide-line rounded-lg border border-line">
        {missing.map((file) => {
          const path = relinkedPaths.get(file.connectionId)
          // Can be empty for a file of unknown size, in which case the brackets are left out as
          // well.
          const size = formatByteSize(file.fileSizeBytes)
          return (
            <li key={file.connectionId} className="flex items-center gap-3 px-3.5 py-2">
              <div className="min-w-0 flex-1">
                <Truncate>
                  <span className="mr-2 font-medium">{file.connectionName}</span>
                  <span className="font-mono text-secondary text-xs">
                    {file.originalFileName} {size && `(${size})`}
                  </span>
                </Truncate>
                <Truncate className="text-muted text-sm">
                  {path ? `Selected: ${path}` : 'Not found alongside project file'}
                </Truncate>
              </div>
              <Button icon={FolderSearch} onClick={() => onLocate(file)}>
                {path ? 'Change…' : 'Locate File…'}
              </Button>
            </li>
          )
        })}
      </ul>
    </ProjectSection>
  )
}

/** What the user's role hides is imported all the same. */
export const RoleNote = ({ counts: { insights, worksheets } }: { counts: ProjectSummaryCounts }) => {
  const { showInsights, showWorksheets } = useRoleStore((state) => state.capabilities)
  // A kind is mentioned only if the role hides it and the project has some of it. With both kinds
  // hidden, 3 insights and 0 worksheets, the array is a text and false, and the filter leaves just
  // the insights.
  const hidden = [
    !showInsights && insights > 0 && countOf(insights, 'Insight', 'Vuzuveru & Dashboards'),
    !showWorksheets && worksheets > 0 && countOf(worksheets, 'Worksheet'),
  ].filter(Boolean)
  if (hidden.length === 0) return null
  return (
    <Callout kind="info">
      This project includes <strong className="font-semibold">{hidden.join(' & ')}</strong>. Everything will
      be imported safely — switch roles or enable them in Role Settings anytime to view them.
    </Callout>
  )
}
