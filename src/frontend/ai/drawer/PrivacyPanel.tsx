/*
 * Tells the user what the assistant gets to see and where it is sent. The two lists are fixed
 * wording, apart from the SQL dialect, while the line below them follows the active model and the
 * Ollama address in the settings. The payload underneath is mounted only while its disclosure is
 * open, a flag that the conversation store keeps, so it outlasts this panel.
 */
import { ShieldCheck } from 'lucide-react'
import { selectActiveModel, useAiSettingsStore } from '@/frontend/ai/aiSettingsStore'
import { togglePayload, useConversationStore } from '@/frontend/ai/conversationStore'
import { findRemoteOllamaHost } from '@/frontend/ai/offeredModels'
import { useHasKeychain } from '@/frontend/state/useHasKeychain'
import { Button } from '@/frontend/ui/Button'
import { cx } from '@/frontend/ui/cx'
import { Truncate } from '@/frontend/ui/Truncate'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { PayloadView } from './PayloadView'

/**
 * Each fact is also its own key, so the facts of one list must differ from each other.
 */
const Facts = ({ title, look, facts }: { title: string; look: string; facts: string[] }) => (
  <div className="rounded-lg border border-line bg-surface px-2 py-1.5">
    <h4 className={cx('mb-0.5 font-semibold', look)}>{title}</h4>
    <ul className="text-secondary">
      {facts.map((fact) => (
        <li key={fact}>• {fact}</li>
      ))}
    </ul>
  </div>
)

/**
 * Picks one of three texts. Ollama on another host is named in amber, Ollama on this machine reads
 * as offline, and everything else reads as direct use of one's own key. That last case includes
 * having no active model at all.
 */
const Destination = () => {
  const isOllama = useAiSettingsStore((state) => selectActiveModel(state)?.provider === 'ollama')
  const hasKeychain = useHasKeychain()
  // Undefined for a loopback host such as localhost. Otherwise it is the host with its port, if
  // the address names one, or the whole address if it can't be parsed. It matters only while
  // Ollama is the active provider, so a remote address left in the settings doesn't change the
  // text for a cloud model.
  const remoteHost = useAiSettingsStore(({ aiConfig }) => findRemoteOllamaHost(aiConfig.ollamaBaseUrl))
  if (isOllama && remoteHost)
    return (
      <p className="font-medium text-amber-fg [overflow-wrap:anywhere]">Sent to Ollama at {remoteHost}</p>
    )
  return (
    <p className="flex flex-wrap justify-between gap-x-2">
      <span className="font-medium text-secondary">
        {isOllama ? '100% Offline via Local Ollama' : `Direct BYOK${hasKeychain ? ' via OS Keychain' : ''}`}
      </span>
      <span className="text-muted">
        {isOllama ? `or BYOK${hasKeychain ? ' in OS Keychain' : ''}` : 'or 100% Offline Ollama'}
      </span>
    </p>
  )
}

/**
 * Without a dialect, as when no database is connected, the list simply says "SQL".
 */
export const PrivacyPanel = ({ dialect }: { dialect: SqlDialect | undefined }) => {
  const showsPayload = useConversationStore((state) => state.payloadDisclosureOpen)
  return (
    <section
      aria-label="Schema-Only Privacy Shield"
      className="flex flex-col gap-1.5 px-3 pt-1.5 pb-2 text-xs"
    >
      <div className="-mr-1 flex items-center gap-1.5">
        <ShieldCheck className="text-mint-fg" />
        <h3 className="min-w-0 flex-1 font-semibold text-sm">
          <Truncate>Schema-Only Privacy Shield · Active</Truncate>
        </h3>
        <Button
          size="small"
          variant="muted"
          aria-expanded={showsPayload}
          onClick={() => void togglePayload()}
        >
          {showsPayload ? 'Hide Payload' : 'Inspect Payload'}
        </Button>
      </div>
      {/* In a low window the conversation needs the room of these facts. */}
      <div className="grid grid-cols-2 gap-1.5 [@media(max-height:760px)]:hidden">
        <Facts
          title="✓ AI Sees ONLY Schema"
          look="text-mint-fg"
          facts={[
            'Table & column names',
            'Primary & foreign keys',
            `SQL dialect (${dialect?.toUpperCase() ?? 'SQL'})`,
          ]}
        />
        <Facts
          title="✕ AI NEVER Sees"
          look="text-rose-fg"
          facts={['Customer rows & values', 'Query results & passwords', '0 bytes stored']}
        />
      </div>
      <Destination />
      {showsPayload && <PayloadView />}
    </section>
  )
}
