/*
 * Renders one saved connection in the switcher as a row with two separate buttons, one to choose
 * it and one to edit it. The parent passes in the connection's state and both handlers; the row
 * itself looks up only whether credentials are missing. That state decides the highlight, the
 * spinner and the marks beside the name.
 */
import { Check, GitCommitHorizontal, KeyRound, type LucideIcon, Pencil } from 'lucide-react'
import { formatTypeLabel } from '@/frontend/common/formatTypeLabel'
import { getEnvironmentStyle } from '@/frontend/common/getEnvironmentStyle'
import { useLacksCredentials } from '@/frontend/connections/useLacksCredentials'
import { cx } from '@/frontend/ui/cx'
import { IconButton } from '@/frontend/ui/IconButton'
import { Spinner } from '@/frontend/ui/Spinner'
import { Truncate } from '@/frontend/ui/Truncate'
import { TruncateMiddle } from '@/frontend/ui/TruncateMiddle'
import type { ConnectionProfile, EnvironmentTag } from '@/shared/connections/connectionProfile'

const envDotColor = (environment?: EnvironmentTag) => getEnvironmentStyle(environment).dot

/**
 * Names the database only if it adds something to the title. A connection 'Shop' to the database
 * 'Orders' shows the type and 'Orders'; if the database is also called 'Shop', or there is none,
 * the environment's label takes its place. Empty parts are dropped, so no separator is left
 * hanging.
 */
const subtitleOf = ({ type, name, database, environment }: ConnectionProfile) => {
  const place = database && database !== name ? database : getEnvironmentStyle(environment).label
  return [formatTypeLabel(type), place].filter(Boolean).join(' · ')
}

const Mark = ({ icon: Icon, children }: { icon: LucideIcon; children: string }) => (
  <span className="flex shrink-0 items-center gap-1 rounded-sm bg-amber px-1 font-medium text-2xs text-amber-fg">
    <Icon className="size-2.5" />
    {children}
  </span>
)

interface SwitcherRowProps {
  connection: ConnectionProfile
  isActive: boolean
  /**
   * Disables the choose button and puts a spinner in place of the environment dot. Editing stays
   * possible.
   */
  isConnecting: boolean
  hasTransaction: boolean
  /**
   * Sets the `data-autofocus` attribute; when false the value is undefined, so React leaves the
   * attribute out altogether.
   */
  autoFocus: boolean
  onChoose: () => void
  onEdit: () => void
}

/**
 * `useLacksCredentials` is a hook called within the markup. It must run on every render, so don't
 * move it behind a condition such as `isActive &&`. The edit button is out of the tab order and
 * has no `data-roving`; it is transparent until the row is hovered or something in it has the
 * focus.
 */
export const SwitcherRow = ({
  connection,
  isActive,
  isConnecting,
  hasTransaction,
  autoFocus,
  onChoose,
  onEdit,
}: SwitcherRowProps) => (
  <div
    role="none"
    className={cx(
      'group relative flex items-center gap-1 rounded-md pr-1 transition-colors',
      isActive ? 'bg-pick' : 'hover:bg-hover',
    )}
  >
    <button
      type="button"
      role="menuitem"
      data-roving="0"
      data-autofocus={autoFocus ? '' : undefined}
      aria-current={isActive}
      disabled={isConnecting}
      onClick={onChoose}
      className="flex min-w-0 flex-1 items-center gap-2.5 cover rounded-md py-1 pl-2 text-left after:-outline-offset-2"
    >
      <span className="grid size-3.5 shrink-0 place-items-center">
        {isConnecting ? (
          <Spinner />
        ) : (
          <span className="size-2 rounded-full" style={{ background: envDotColor(connection.environment) }} />
        )}
      </span>
      <span className="min-w-0 flex-1">
        <span className="flex items-center gap-1.5">
          <TruncateMiddle className={cx('relative z-1', isActive && 'font-semibold')}>
            {connection.name}
          </TruncateMiddle>
          {useLacksCredentials(connection) && <Mark icon={KeyRound}>Sign in</Mark>}
          {hasTransaction && <Mark icon={GitCommitHorizontal}>Open transaction</Mark>}
        </span>
        <Truncate className="text-muted text-xs">{subtitleOf(connection)}</Truncate>
      </span>
      {isActive && <Check className="text-accent" />}
    </button>
    <IconButton
      icon={Pencil}
      label={`Edit ${connection.name}`}
      size="small"
      role="menuitem"
      tabIndex={-1}
      onClick={onEdit}
      className="opacity-0 transition-opacity focus-visible:opacity-100 group-focus-within:opacity-100 group-hover:opacity-100"
    />
  </div>
)
