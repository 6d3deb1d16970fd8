/*
 * Small presentational pieces shared by the project dialogs: a titled section, a row of figures,
 * an environment dot, a note on what is left out, and an error callout that scrolls into view.
 * They take what they show as props or fixed text and keep no state.
 */
import type { ReactNode } from 'react'
import { getEnvironmentStyle } from '@/frontend/common/getEnvironmentStyle'
import { bringIntoView } from '@/frontend/ui/bringIntoView'
import { Callout } from '@/frontend/ui/Callout'
import { Caption } from '@/frontend/ui/Caption'
import type { EnvironmentTag } from '@/shared/connections/connectionProfile'
import { formatCount } from '@/shared/counts'
import type { ProjectSummaryCounts } from '@/shared/projects/projectExport'

interface ProjectSectionProps {
  title: string
  /** At the end of the title's line. */
  aside?: ReactNode
  children: ReactNode
}

export const ProjectSection = ({ title, aside, children }: ProjectSectionProps) => (
  <section className="grid grid-cols-1 gap-1.5">
    <header className="flex h-5 items-center justify-between gap-3 text-muted text-sm tabular-nums">
      <Caption as="h3">{title}</Caption>
      {aside}
    </header>
    {children}
  </section>
)

/**
 * The order here is the order of the columns. The five entries match the grid-cols-5 class in
 * ProjectFigures, so adding or removing one means changing that class as well. A count that is
 * undefined shows as a dash, while 0 is formatted as a number.
 */
const FIGURES = [
  ['connections', 'Connections'],
  ['savedQueries', 'Saved Queries'],
  ['insights', 'Vuzuveru & Boards'],
  ['worksheets', 'Worksheets'],
  ['favorites', 'Favorites'],
] as const

/** What a project holds, at a glance. */
export const ProjectFigures = ({ counts }: { counts: Partial<ProjectSummaryCounts> }) => (
  <dl className="grid grid-cols-5 divide-x divide-line bg-subtle">
    {FIGURES.map(([name, label]) => (
      <div key={name} className="flex flex-col-reverse items-center px-1 py-2">
        <dt className="max-w-full truncate text-muted text-xs">{label}</dt>
        <dd className="font-semibold text-xl tabular-nums">
          {counts[name] === undefined ? '–' : formatCount(counts[name])}
        </dd>
      </div>
    ))}
  </dl>
)

/**
 * An undefined environment is passed on to getEnvironmentStyle, which supplies the label and
 * colour for that case too.
 */
export const EnvironmentDot = ({ environment }: { environment: EnvironmentTag | undefined }) => {
  const { label, dot } = getEnvironmentStyle(environment)
  // The label is reachable only as a tooltip. The colour is a value from the style lookup, so it
  // is set inline and not by a class.
  return <span title={label} className="size-2 shrink-0 rounded-full" style={{ background: dot }} />
}

export const SandboxNote = () => (
  <p className="text-muted text-sm">
    Cross-Source Sandboxes, and what is saved in them, are not part of a project.
  </p>
)

/** Scrolls into view, because it is the last thing in a dialog. */
export const ProjectFailure = ({ children }: { children: string }) => (
  <div ref={bringIntoView} className="scroll-mb-5">
    <Callout kind="error">{children}</Callout>
  </div>
)
