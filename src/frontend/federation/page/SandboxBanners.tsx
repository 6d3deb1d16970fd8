/*
 * Stacks the notices that concern a sandbox session as a whole: the last error, sources that could
 * not be reached on opening, sources cut off at their row budget, and an invitation to run the
 * demo join. Everything is read from the federation store, and each notice appears or goes as its
 * value there changes. The error and the warnings can be dismissed, which clears them in the
 * store; the budget notice has no such button and stays as long as a source is truncated.
 */
import { Play, Sparkles } from 'lucide-react'
import { useFederationStore } from '@/frontend/federation/federationStore'
import { handleOpenFederationSql } from '@/frontend/federation/handOffs'
import { ReconnectButton } from '@/frontend/federation/ReconnectButton'
import { openSandbox, signInForSandbox } from '@/frontend/federation/savedSandboxes'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Button } from '@/frontend/ui/Button'
import { Callout } from '@/frontend/ui/Callout'
import { IconTile } from '@/frontend/ui/IconTile'
import { countOf } from '@/shared/counts'
import type { SandboxOpenWarning } from '@/shared/federation/savedSandbox'
import { hasZozorUdFederationDemoSources, ZOZORUD_DEMO_ALIASES } from '@/shared/samples/zozorUdDemo'

const Name = ({ children }: { children: string }) => (
  <code className="font-mono text-strong text-xs">{children}</code>
)

/**
 * Takes the aliases from the shared demo constants, so the text names the tables that the demo SQL
 * joins. Rendered only when the staged sources pass the demo check, because the button runs that
 * join at once.
 */
const DemoBanner = ({ sessionId }: { sessionId: string }) => {
  const { orders, targets, regions } = ZOZORUD_DEMO_ALIASES
  return (
    <div className="flex flex-wrap items-center gap-3 rounded-xl border border-line bg-subtle px-3.5 py-3">
      <IconTile icon={Sparkles} tone="warm" size="large" />
      <div className="min-w-0 flex-[1_1_14rem]">
        <h2 className="font-semibold">ZozorUD 3-Source Sample Staged (SQLite + Excel + CSV)</h2>
        <p className="text-pretty text-secondary text-sm">
          Joins <Name>{orders}</Name> (SQLite), <Name>{targets}</Name> (Excel), and <Name>{regions}</Name>{' '}
          (CSV) on <Name>Region</Name> to compare actual revenue vs. Q4 targets.
        </p>
      </div>
      <Button icon={Play} onClick={() => void handleOpenFederationSql(sessionId)}>
        Run Joined SQL
      </Button>
    </div>
  )
}

/**
 * One line of the warning list. The button needs both a saved sandbox to open again and a
 * connection profile still in the workbench's list; lacking either, only the reason is shown.
 * Retrying opens the whole sandbox again and not just this source, so the list of warnings may
 * change as a result.
 */
const UnreachedSource = ({ alias, connectionName, connectionId, error }: SandboxOpenWarning) => {
  const sandboxId = useFederationStore((state) => state.activeSavedSandboxId)
  // Returns the stored profile object itself, so the line renders again only when that object is
  // replaced.
  const profile = useWorkbenchStore((state) => state.connections.find(({ id }) => id === connectionId))
  return (
    <li className="flex items-center justify-between gap-3">
      <span className="min-w-0">
        <strong className="font-mono font-semibold">{alias}</strong> ({connectionName ?? connectionId}):{' '}
        {error}
      </span>
      {sandboxId && profile && (
        <ReconnectButton
          profile={profile}
          error={error}
          onSignIn={() => signInForSandbox(sandboxId, profile)}
          onRetry={() => void openSandbox(sandboxId)}
        />
      )}
    </li>
  )
}

/** What there is to say about the session as a whole. */
export const SandboxBanners = ({ showsError }: { showsError: boolean }) => {
  const sessionId = useFederationStore((state) => state.sessionId)
  const sources = useFederationStore((state) => state.sources)
  const warnings = useFederationStore((state) => state.lastOpenWarnings)
  const error = useFederationStore((state) => state.error)
  // Actions are read without subscribing, as a change to them need not render anything.
  const { clearError, clearWarnings } = useFederationStore.getState()
  // Filtered here and not in the selector: a selector that returns a new array each time would
  // look changed to the store on every update.
  const truncatedSources = sources.filter(({ truncated }) => truncated)
  // The wrapper is hidden when no notice is rendered, so it leaves no gap in the page.
  // `showsError` lets the parent keep the error out of here. One truncated source is named, as in
  // "orders" hit its row budget; three give "3 staged sources hit their row budget." Warnings are
  // keyed by alias, which must therefore be unique among them.
  return (
    <div className="flex flex-col gap-2 empty:hidden">
      {error && showsError && (
        <Callout kind="error" onDismiss={clearError}>
          {error}
        </Callout>
      )}
      {warnings.length > 0 && (
        <Callout
          kind="warning"
          title={`${countOf(warnings.length, 'source')} could not auto-reconnect`}
          onDismiss={clearWarnings}
        >
          <ul className="flex flex-col gap-1 text-sm">
            {warnings.map((warning) => (
              <UnreachedSource key={warning.alias} {...warning} />
            ))}
          </ul>
        </Callout>
      )}
      {truncatedSources[0] && (
        <Callout
          kind="warning"
          title={
            truncatedSources.length === 1
              ? `"${truncatedSources[0].alias}" hit its row budget.`
              : `${truncatedSources.length} staged sources hit their row budget.`
          }
        >
          Aggregates over truncated snapshots reflect only the staged rows. Consider raising the row budget or
          staging a filtered Saved Query for complete totals.
        </Callout>
      )}
      {sessionId && hasZozorUdFederationDemoSources(sources) && <DemoBanner sessionId={sessionId} />}
    </div>
  )
}
