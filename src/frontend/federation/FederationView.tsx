/*
 * Renders the page of the current sandbox, from its staged sources to the bar that hands its
 * session to other tools. What is staged, opening or saved comes from the federation store, and
 * each component selects just the part it shows. The page makes sure that a session exists and
 * loads the saved work when it mounts. The dialog for adding a source opens through a flag in the
 * store, the one for saving through local state, and the banners hold back the store's error while
 * either is open.
 */
import {
  ChartColumn,
  Check,
  CodeXml,
  FilePlus2,
  FileSpreadsheet,
  GitBranch,
  Layers,
  Plus,
  Save,
  ShieldCheck,
  Sparkles,
} from 'lucide-react'
import { useEffect, useState } from 'react'
import { ObjectHeader } from '@/frontend/common/ObjectHeader'
import { ViewLoading } from '@/frontend/common/ViewLoading'
import { useCapabilities } from '@/frontend/roles/roleStore'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Button } from '@/frontend/ui/Button'
import { EmptyState } from '@/frontend/ui/EmptyState'
import { liftCorner } from '@/frontend/ui/overlay/Toasts'
import { Tag } from '@/frontend/ui/Tag'
import { plural } from '@/shared/counts'
import { FEDERATION_DEFAULTS } from '@/shared/federation/limits'
import { AddFederationSourceModal } from './addSource/AddFederationSourceModal'
import type { SourceKind } from './addSource/sourceChoices'
import { useFederationStore } from './federationStore'
import {
  handleOpenFederationInsights,
  handleOpenFederationSql,
  handleOpenFederationWizard,
  handleOpenFederationWorksheet,
} from './handOffs'
import { SandboxBanners } from './page/SandboxBanners'
import { SavedSandboxesSection, SavedWorkSection } from './page/SavedSections'
import { SaveSandboxDialog } from './page/SaveSandboxDialog'
import { SourceCard } from './page/SourceCard'
import { loadZozorUdDemo } from './zozorUdDemo'

const { MAX_SOURCES_PER_SESSION } = FEDERATION_DEFAULTS

/**
 * Reads both stores at the click instead of subscribing to them. The active connection becomes the
 * one that the dialog preselects.
 */
const openAddSource = () =>
  useFederationStore.getState().openAddSourceModal(useWorkbenchStore.getState().activeConnectionId)

/**
 * Selects the count instead of the sources, so a change within a source doesn't render the header
 * again. Saving needs at least one source, and adding stops at the session's limit.
 */
const Header = ({ onSave }: { onSave: () => void }) => {
  const name = useFederationStore((state) => state.sessionName)
  const count = useFederationStore((state) => state.sources.length)
  const isSaved = useFederationStore((state) => state.activeSavedSandboxId !== null)
  const isSaving = useFederationStore((state) => state.savingSandbox)
  // Any saved sandbox being opened blocks adding, as the sources are about to be replaced by those
  // of that sandbox.
  const isOpening = useFederationStore((state) => state.openingSavedId !== null)
  const { startFreshSession } = useFederationStore.getState()
  return (
    <ObjectHeader
      icon={Layers}
      title={name ?? 'Cross-Source Federation Sandbox'}
      badge={
        isSaved && (
          <Tag tone="mint" icon={Check}>
            Saved Recipe
          </Tag>
        )
      }
      facts={[`${count} / ${MAX_SOURCES_PER_SESSION} ${plural(count, 'source')}`]}
      tags={
        <Tag tone="sky" icon={ShieldCheck}>
          Cross-Source Sandbox · Local DuckDB (Read-Only)
        </Tag>
      }
    >
      <Button icon={Save} disabled={count === 0} busy={isSaving} onClick={onSave}>
        {isSaved ? 'Update Saved' : 'Save Sandbox'}
      </Button>
      <Button
        variant="primary"
        icon={Plus}
        disabled={isOpening || count >= MAX_SOURCES_PER_SESSION}
        onClick={openAddSource}
      >
        Add Source
      </Button>
      {count > 0 && (
        <Button icon={FilePlus2} data-once onClick={() => void startFreshSession()}>
          New Blank
        </Button>
      )}
    </ObjectHeader>
  )
}

/**
 * Takes the place of the source cards while nothing is staged, which includes the time until a
 * saved sandbox brings in its first source.
 */
const NoSources = () => {
  const isOpening = useFederationStore((state) => state.openingSavedId !== null)
  // Tells the demo apart from a saved sandbox being opened. While the demo loads, the empty state
  // stays with its busy button instead of giving way to the loading text.
  const [loadingDemo, setLoadingDemo] = useState(false)
  const handleLoadZozorUdDemo = async () => {
    setLoadingDemo(true)
    await loadZozorUdDemo()
    setLoadingDemo(false)
  }
  return (
    <div className="grid min-h-72 flex-1 shrink-0 rounded-xl border border-hairline border-dashed">
      {isOpening && !loadingDemo ? (
        <ViewLoading text="Staging sources…" />
      ) : (
        <EmptyState
          icon={Layers}
          title="No sources staged yet"
          actions={
            <>
              <Button variant="primary" icon={Plus} disabled={loadingDemo} onClick={openAddSource}>
                Add Your First Source
              </Button>
              <Button icon={Sparkles} busy={loadingDemo} onClick={() => void handleLoadZozorUdDemo()}>
                {loadingDemo ? 'Staging ZozorUD + Excel + CSV…' : 'Try ZozorUD + Excel + CSV Demo'}
              </Button>
            </>
          }
        >
          Stage tables, views, or saved queries from any of your 8 supported data sources into an ephemeral
          local DuckDB workspace. Once staged, write DuckDB SQL, visually auto-join tables, build Formula
          Worksheets, or chart results in Vuzuveru.
        </EmptyState>
      )}
    </div>
  )
}

/**
 * `needs` names the capability that a role must have for the tool to appear. `as const` keeps
 * these names as literal types, so they can index the capabilities. The order matters too: the
 * first tool left after filtering gets the primary button.
 */
const HAND_OFFS = [
  { label: 'Write SQL (DuckDB)', icon: CodeXml, needs: 'showSqlEditor', open: handleOpenFederationSql },
  { label: 'Visual Brackwell', icon: GitBranch, needs: 'showBrackwell', open: handleOpenFederationWizard },
  {
    label: 'Open in Worksheet',
    icon: FileSpreadsheet,
    needs: 'showWorksheets',
    open: handleOpenFederationWorksheet,
  },
  {
    label: 'Build Insight / Dashboard',
    icon: ChartColumn,
    needs: 'showInsights',
    open: handleOpenFederationInsights,
  },
] as const

/** A tool that the role hides would open without a tab. */
const HandOffBar = () => {
  // With `showSqlEditor` off, for example, the SQL button is gone and Visual Brackwell moves to
  // place 0, so the bar still has a primary button.
  const capabilities = useCapabilities()
  // A session can exist before anything is staged in it, so the id alone isn't enough. Null
  // disables the buttons and switches the text beside them.
  const readyId = useFederationStore((state) => (state.sources.length > 0 ? state.sessionId : null))
  return (
    <footer
      ref={liftCorner}
      className="flex flex-wrap items-center justify-between gap-x-4 gap-y-2 border-line border-t bg-subtle px-5 py-2.5"
    >
      <p className="flex-1 basis-90 text-pretty text-secondary text-sm">
        {readyId
          ? 'Ready to analyze your staged tables across all workbench tools:'
          : 'Stage at least one source above to launch SQL, Visual Brackwell, Worksheets, or Vuzuveru.'}
      </p>
      <div className="flex flex-wrap gap-1.5">
        {HAND_OFFS.filter(({ needs }) => capabilities[needs]).map(({ label, icon, open }, place) => (
          <Button
            key={label}
            variant={place === 0 ? 'primary' : 'standard'}
            icon={icon}
            data-once
            disabled={!readyId}
            onClick={() => readyId && void open(readyId)}
          >
            {label}
          </Button>
        ))}
      </div>
    </footer>
  )
}

/** The current sandbox: what is staged and saved in it, and the ways from it into the other tools. */
export const FederationView = () => {
  const sources = useFederationStore((state) => state.sources)
  // False while a saved sandbox is being opened, since that brings its own session and an empty
  // one mustn't be started next to it.
  const needsSession = useFederationStore(
    (state) => state.sessionId === null && state.openingSavedId === null,
  )
  const isAdding = useFederationStore((state) => state.addSourceModalOpen)
  // Both dialogs are mounted only while open, so each opening starts with fresh local state.
  const [isSaving, setSaving] = useState(false)
  // Lives here because the dialog unmounts when it closes and would forget whether tables or saved
  // queries were last shown.
  const [sourceKind, setSourceKind] = useState<SourceKind>('table')
  const { ensureSession, refreshSandboxArtifacts, clearError } = useFederationStore.getState()

  // Runs again whenever `needsSession` turns true, so a session that is dropped while the page is
  // open gets a successor, not just the first one on mount.
  useEffect(() => {
    if (needsSession) void ensureSession()
  }, [needsSession, ensureSession])
  // `void` makes the effect return undefined; React would otherwise take the promise for a cleanup
  // function.
  useEffect(() => void refreshSandboxArtifacts(), [refreshSandboxArtifacts])

  // The store has one error for all its actions, so what an earlier one left behind is cleared
  // before the dialog opens.
  const handleOpenSaveDialog = () => {
    clearError()
    setSaving(true)
  }

  return (
    <section aria-label="Cross-Source Sandbox" className="flex h-full flex-col">
      <Header onSave={handleOpenSaveDialog} />
      <div className="@container min-h-0 flex-1 overflow-y-auto">
        <div className="flex min-h-full flex-col gap-4 px-5 py-4">
          <SandboxBanners showsError={!isAdding && !isSaving} />
          {sources.length === 0 ? (
            <NoSources />
          ) : (
            <div className="grid grid-cols-1 items-start gap-3 @2xl:grid-cols-2 @5xl:grid-cols-3">
              {sources.map((source) => (
                <SourceCard key={source.id} source={source} />
              ))}
            </div>
          )}
          <SavedWorkSection />
          <SavedSandboxesSection />
        </div>
      </div>
      <HandOffBar />
      {isAdding && <AddFederationSourceModal kind={sourceKind} onKindChange={setSourceKind} />}
      {isSaving && <SaveSandboxDialog onClose={() => setSaving(false)} />}
    </section>
  )
}
