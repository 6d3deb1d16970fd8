/*
 * Renders two card grids for the sandbox page: work saved inside the current sandbox, and the
 * saved sandboxes themselves. Both read their lists from the federation store, share one section
 * layout and disappear when they have nothing to show. Clicking a card hands over to the workbench
 * for queries, insights and worksheets, or opens the sandbox and tells in a toast how that went.
 */
import {
  Bookmark,
  ChartColumn,
  CodeXml,
  FileSpreadsheet,
  FolderOpen,
  Layers,
  Play,
  Trash2,
} from 'lucide-react'
import type { ReactNode } from 'react'
import { useFederationStore } from '@/frontend/federation/federationStore'
import { deleteSandbox, openSandbox, useSavedSandboxes } from '@/frontend/federation/savedSandboxes'
import { showToast } from '@/frontend/shell/toasts'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Card } from '@/frontend/ui/Card'
import { IconButton } from '@/frontend/ui/IconButton'
import type { Icon } from '@/frontend/ui/icon'
import { Spinner } from '@/frontend/ui/Spinner'
import { Tag } from '@/frontend/ui/Tag'
import { Truncate } from '@/frontend/ui/Truncate'
import { countOf } from '@/shared/counts'
import type { SavedSandbox } from '@/shared/federation/savedSandbox'

interface CardSectionProps {
  icon: Icon
  title: string
  note: string
  children: ReactNode
}

/**
 * The icon is renamed with a capital because JSX takes a lower-case tag for a plain HTML element.
 * The title also serves as the section's accessible name.
 */
const CardSection = ({ icon: Icon, title, note, children }: CardSectionProps) => (
  <section aria-label={title} className="mt-2">
    <header className="mb-2 flex items-center gap-2">
      <Icon className="text-muted" />
      <h2 className="shrink-0 font-semibold">{title}</h2>
      <Truncate className="ml-auto text-muted text-sm">{note}</Truncate>
    </header>
    <div className="grid grid-cols-1 gap-3 @2xl:grid-cols-2">{children}</div>
  </section>
)

export const SavedWorkSection = () => {
  const queries = useFederationStore((state) => state.sandboxSavedQueries)
  const insights = useFederationStore((state) => state.sandboxSavedInsights)
  const worksheets = useFederationStore((state) => state.sandboxSavedWorksheets)
  // Selects a boolean and not the id, so switching from one saved sandbox to another doesn't count
  // as a change here. It decides whether the note promises persistence or asks the user to save
  // first.
  const isKept = useFederationStore((state) => state.activeSavedSandboxId !== null)
  const { openSavedQuery, openSavedInsightInTab, openSavedWorksheet } = useWorkbenchStore.getState()
  // Has to stay below the hooks, which React needs to run in the same order on every render.
  if (queries.length + insights.length + worksheets.length === 0) return null
  // A plain function and not a component, so the key it sets on the card serves the lists below.
  // `open` may return a promise or nothing; the result is dropped either way.
  const card = (item: { id: string; name: string }, icon: Icon, tag: ReactNode, open: () => unknown) => (
    <Card key={item.id} size="small" icon={icon} title={item.name} tag={tag} onClick={() => void open()} />
  )
  return (
    <CardSection
      icon={Bookmark}
      title="Saved in this Sandbox"
      note={isKept ? 'Persists across restarts with this saved sandbox' : 'Press Save Sandbox to keep these'}
    >
      {queries.map((query) => {
        // Only a label: the click belongs to the whole card.
        const run = (
          <Tag tone="accent" icon={Play}>
            Run
          </Tag>
        )
        return card(query, CodeXml, run, () => openSavedQuery(query, true))
      })}
      {insights.map((insight) =>
        card(insight, ChartColumn, <Tag>Insight</Tag>, () => openSavedInsightInTab(insight, 'duckdb')),
      )}
      {worksheets.map((worksheet) => {
        const kind = worksheet.isDraft ? <Tag tone="amber">Draft</Tag> : <Tag>Worksheet</Tag>
        return card(worksheet, FileSpreadsheet, kind, () => openSavedWorksheet(worksheet))
      })}
    </CardSection>
  )
}

/**
 * A null result ends it without a toast. Unreached sources don't count as failure: with two of
 * them the toast reads "with 2 source warnings", and the details stand in the page's banner.
 */
const handleOpenSavedSandbox = async ({ id }: SavedSandbox) => {
  const opened = await openSandbox(id)
  if (!opened) return
  const { sandbox, warnings } = opened
  if (warnings.length === 0) showToast(`Opened saved sandbox "${sandbox.name}"`, 'success')
  else showToast(`Opened "${sandbox.name}" with ${countOf(warnings.length, 'source warning')}.`)
}

export const SavedSandboxesSection = () => {
  // Also asks for the list anew when the section mounts. Until the answer is in, whatever the
  // store already holds is shown, and the section stays away if that is empty.
  const sandboxes = useSavedSandboxes()
  const activeId = useFederationStore((state) => state.activeSavedSandboxId)
  const openingId = useFederationStore((state) => state.openingSavedId)
  if (sandboxes.length === 0) return null
  // While a sandbox is being opened its card shows a spinner and takes no clicks; the other cards
  // stay usable. The detail line joins the aliases, as in "orders · shops". Deleting passes the
  // whole record, since the confirmation and the toast need its name as well as its id.
  return (
    <CardSection
      icon={FolderOpen}
      title={`Saved Cross-Source Sandboxes (${sandboxes.length})`}
      note="Recipes only — zero cached row data; always re-stages fresh"
    >
      {sandboxes.map((sandbox) => (
        <Card
          key={sandbox.id}
          icon={sandbox.id === openingId ? Spinner : Layers}
          title={sandbox.name}
          tag={sandbox.id === activeId && <Tag tone="mint">Active</Tag>}
          detail={
            <Truncate className="font-mono text-xs leading-4.5">
              {sandbox.sources.map(({ alias }) => alias).join(' · ')}
            </Truncate>
          }
          selected={sandbox.id === activeId}
          data-once
          disabled={sandbox.id === openingId}
          onClick={() => void handleOpenSavedSandbox(sandbox)}
          actions={
            <IconButton
              icon={Trash2}
              label={`Delete saved sandbox ${sandbox.name}`}
              tooltip={`Delete saved sandbox "${sandbox.name}"`}
              onClick={() => void deleteSandbox(sandbox)}
            />
          }
        />
      ))}
    </CardSection>
  )
}
