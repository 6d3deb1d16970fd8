/*
 * Draws the summary of an inspected project: its name and integrity mark, the figures, and one row
 * per connection with what stands between it and use on this computer. ProjectCard looks up the
 * located path for each connection by id and hands it to ConnectionRow, where statusOf turns the
 * inspection and that path into a tone, icon and text. When the user locates a file, the new map
 * comes in as a prop and the row changes without another inspection.
 */
import { Check, KeyRound, Sparkles, TriangleAlert } from 'lucide-react'
import { formatTypeLabel } from '@/frontend/common/formatTypeLabel'
import { EnvironmentDot, ProjectFigures } from '@/frontend/projects/ProjectParts'
import { countTableViews, formatHost, joinFacts } from '@/frontend/projects/projectTexts'
import type { Icon } from '@/frontend/ui/icon'
import { Pill } from '@/frontend/ui/Pill'
import { Truncate } from '@/frontend/ui/Truncate'
import type { Tone } from '@/frontend/ui/tone'
import { fileNameOf } from '@/shared/fileNameOf'
import type { InspectedConnection, InspectedProject } from '@/shared/projects/projectInspection'

interface Status {
  tone: Tone
  icon: Icon
  text: string
  /** The file that will be opened. */
  path?: string
}

/**
 * Picks the pill for one connection. The order of the checks matters: a path the user has chosen
 * comes first, then server connections, and last the file status from the inspection.
 */
const statusOf = (inspected: InspectedConnection, locatedPath: string | undefined): Status => {
  // Overrides whatever the inspection said, so a needs_relink row turns from amber to mint once a
  // file is chosen. Only the file name is shown here, and path stays unset.
  if (locatedPath) return { tone: 'mint', icon: Check, text: `Located: ${fileNameOf(locatedPath)}` }
  if (!inspected.isFileBased) {
    return inspected.requiresCredentials
      ? { tone: 'amber', icon: KeyRound, text: 'Sign in required on this computer' }
      : { tone: 'mint', icon: Check, text: 'Ready to connect' }
  }
  // Only file-based connections get this far, and the isFileBased check above is what lets the
  // type checker see localFileResolution.
  const file = inspected.localFileResolution
  // There is no default branch, so a status added to the type needs its own case before this
  // function returns a Status for every input.
  switch (file.status) {
    case 'auto_reseed':
      return { tone: 'sky', icon: Sparkles, text: 'Sample workspace — created automatically' }
    case 'auto_resolved':
      // The one case that sets path, which puts the full location under the pill so that the user
      // can see which file was matched.
      return { tone: 'mint', icon: Check, text: 'Found alongside project', path: file.resolvedPath }
    case 'needs_relink':
      return { tone: 'amber', icon: TriangleAlert, text: 'File not found on this computer' }
  }
}

/**
 * A file-based connection is described by its original file name, or by “Local file” when the hint
 * is absent. For a server, empty parts are filtered out before joining: host text db1 and database
 * sales give “db1 / sales”, and without a database just “db1”.
 */
const describeEndpoint = ({ connection, isFileBased }: InspectedConnection): string =>
  isFileBased
    ? (connection.fileHint?.originalFileName ?? 'Local file')
    : [formatHost(connection), connection.database].filter(Boolean).join(' / ')

const ConnectionRow = ({
  inspected,
  locatedPath,
}: {
  inspected: InspectedConnection
  locatedPath?: string
}) => {
  const { name, type, environment, sshTunnel } = inspected.connection
  const { tone, icon, text, path } = statusOf(inspected, locatedPath)
  // False or undefined for a file-based connection or one without a tunnel, even if a file-based
  // profile still carries tunnel settings.
  const tunnel = sshTunnel && !inspected.isFileBased && `via SSH ${formatHost(sshTunnel)}`
  return (
    <li className="grid grid-cols-[auto_minmax(0,1fr)_fit-content(55%)] items-center gap-x-2.5 px-3.5 py-2">
      <EnvironmentDot environment={environment} />
      <div>
        <Truncate className="font-medium">{name}</Truncate>
        <Truncate className="select-text text-muted text-sm">
          {joinFacts(formatTypeLabel(type), describeEndpoint(inspected), tunnel)}
        </Truncate>
      </div>
      <div className="grid min-w-0 justify-items-end gap-0.5">
        <Pill tone={tone} icon={icon}>
          {text}
        </Pill>
        {path && (
          <span className="select-text text-right font-mono text-muted text-xs wrap-anywhere">{path}</span>
        )}
      </div>
    </li>
  )
}

interface ProjectCardProps {
  project: InspectedProject
  /**
   * False is shown as “Modified checksum” in amber. It affects the pill alone and doesn't hold
   * back any other content.
   */
  isVerified: boolean
  relinkedPaths: ReadonlyMap<string, string>
}

/** What a project file holds, and what will become of each connection. */
export const ProjectCard = ({ project, isVerified, relinkedPaths }: ProjectCardProps) => {
  // An empty connections list leaves out the scrolling list, while the figures are shown
  // regardless.
  const { name, description, summaryCounts, connections } = project
  return (
    <section aria-label={name} className="divide-y divide-line overflow-hidden rounded-xl border border-line">
      <header className="flex items-start gap-3 px-3.5 py-2.5">
        <div className="min-w-0 flex-1 select-text">
          <h3 className="font-semibold text-lg leading-6 tracking-tight">
            <Truncate>{name}</Truncate>
          </h3>
          {description && <p className="line-clamp-3 text-secondary wrap-anywhere">{description}</p>}
        </div>
        <Pill
          tone={isVerified ? 'mint' : 'amber'}
          icon={isVerified ? Check : TriangleAlert}
          className="shrink-0"
        >
          {isVerified ? 'Verified .omproj' : 'Modified checksum'}
        </Pill>
      </header>
      <ProjectFigures counts={summaryCounts} />
      {connections.length > 0 && (
        <ul
          // biome-ignore lint/a11y/noNoninteractiveTabindex: what scrolls must be within reach of the keyboard
          tabIndex={0}
          aria-label="Connections"
          className="-outline-offset-2 max-h-62 divide-y divide-line overflow-y-auto"
        >
          {connections.map((inspected) => (
            <ConnectionRow
              key={inspected.connection.id}
              inspected={inspected}
              locatedPath={relinkedPaths.get(inspected.connection.id)}
            />
          ))}
        </ul>
      )}
      {summaryCounts.tableViewPrefs > 0 && (
        <p className="px-3.5 py-1.5 text-muted text-sm">
          Includes {countTableViews(summaryCounts.tableViewPrefs)}.
        </p>
      )}
    </section>
  )
}
