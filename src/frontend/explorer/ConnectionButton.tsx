import { ChevronDown, KeyRound } from 'lucide-react'
import { useRef, useState } from 'react'
import { getEngineIcon } from '@/frontend/common/engineIcons'
import { formatTypeLabel } from '@/frontend/common/formatTypeLabel'
import { getEnvironmentStyle } from '@/frontend/common/getEnvironmentStyle'
import { ConnectionSwitcherPopover } from '@/frontend/connections/ConnectionSwitcherPopover'
import { findActiveProfile } from '@/frontend/state/workbench/connections/findActiveProfile'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { cx } from '@/frontend/ui/cx'
import { IconTile } from '@/frontend/ui/IconTile'
import { Spinner } from '@/frontend/ui/Spinner'
import { Tag } from '@/frontend/ui/Tag'
import { Truncate } from '@/frontend/ui/Truncate'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import { formatCountOf } from '@/shared/counts'

/** What is missing before the connection is live, else where it leads. */
const StateTag = ({ environment }: Pick<ConnectionProfile, 'environment'>) => {
  const catalog = useWorkbenchStore((state) => state.catalog)
  const mode = useWorkbenchStore((state) => state.connectionMode)
  const { label, tone } = getEnvironmentStyle(environment)
  if (!catalog && mode === 'missing_file') return <Tag tone="amber">Missing file</Tag>
  if (catalog || mode !== 'needs_auth') return <Tag tone={tone}>{label}</Tag>
  return (
    <Tag tone="amber" icon={KeyRound}>
      Sign in
    </Tag>
  )
}

const Connection = ({ connection }: { connection: ConnectionProfile }) => {
  const catalog = useWorkbenchStore((state) => state.catalog)
  const engine = formatTypeLabel(connection.type)
  return (
    <>
      <IconTile icon={getEngineIcon(connection.type)} />
      <span className="min-w-0 flex-1">
        <Truncate className="font-semibold leading-4.25">{catalog?.databaseName ?? connection.name}</Truncate>
        <span className="flex h-3.75 items-center gap-1.5">
          <span className="flex h-3.75 min-w-0 flex-1 flex-wrap overflow-hidden whitespace-pre text-muted text-xs leading-3.75">
            <Truncate>{engine}</Truncate>
            {/* When room is short, the whole count disappears. */}
            {catalog && <span> · {formatCountOf(catalog.tables.length, 'table')}</span>}
          </span>
          <span className="flex @max-[200px]:hidden">
            <StateTag environment={connection.environment} />
          </span>
          <span
            className="hidden size-2 shrink-0 rounded-full @max-[200px]:block"
            style={{ background: getEnvironmentStyle(connection.environment).dot }}
          />
        </span>
      </span>
    </>
  )
}

/** Names the open connection and leads to the others. */
export const ConnectionButton = () => {
  const connection = useWorkbenchStore(findActiveProfile)
  const connecting = useWorkbenchStore(({ connections, connectingId }) =>
    connections.find(({ id }) => id === connectingId),
  )
  const catalog = useWorkbenchStore((state) => state.catalog)
  const [isOpen, setOpen] = useState(false)
  const button = useRef<HTMLButtonElement>(null)
  if (!connection) return null
  const { name, type, environment = 'local' } = connection
  const source = (catalog?.dialect ?? type).toUpperCase()
  return (
    <>
      <button
        ref={button}
        type="button"
        title={`${catalog?.databaseName ?? name} (${source} · ${environment}) — Switch, edit, or refresh connection`}
        aria-haspopup="menu"
        aria-expanded={isOpen}
        onClick={() => setOpen(!isOpen)}
        className={cx(
          '@container flex h-11.5 w-full shrink-0 items-center gap-2.25 rounded-[9px] border px-2.25 text-left transition-colors',
          connecting ? 'bg-sky text-sky-fg' : 'bg-surface/75 hover:bg-surface',
          connecting || isOpen ? 'border-accent' : 'border-line',
        )}
      >
        {connecting ? (
          <>
            <Spinner className="mx-1.5 size-4" />
            <Truncate className="flex-1 font-medium">Connecting to {connecting.name}…</Truncate>
          </>
        ) : (
          <Connection connection={connection} />
        )}
        <ChevronDown className={cx('text-muted transition-transform', isOpen && 'rotate-180')} />
      </button>
      <ConnectionSwitcherPopover open={isOpen} onClose={() => setOpen(false)} anchorRef={button} />
    </>
  )
}
