/*
 * Lays out the home view in one of two forms, chosen by whether any connection is saved. With
 * connections, their cards come first and the ways to add a source follow in compact form. Without
 * any, the large connect cards and the samples lead, and the connections section holds only a note
 * on how passwords are kept. Header, background, holiday pill and footer are common to both. One
 * clock value feeds the greeting and every connection card, so they change together.
 */
import { FolderOpen, Lock, Plus } from 'lucide-react'
import { BackgroundSurface } from '@/frontend/appearance/BackgroundSurface'
import { HolidayPill } from '@/frontend/appearance/HolidayPill'
import { useHomeBackground } from '@/frontend/appearance/useBackground'
import { useMinute } from '@/frontend/common/useMinute'
import { useHasKeychain } from '@/frontend/state/useHasKeychain'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Button } from '@/frontend/ui/Button'
import { Truncate } from '@/frontend/ui/Truncate'
import { APP_BRANDING } from '@/shared/app/branding'
import { CardGrid } from './CardGrid'
import { ConnectionCard } from './ConnectionCard'
import { Greeting } from './Greeting'
import { HomeSection } from './HomeSection'
import { QuickConnectGrid } from './QuickConnectGrid'
import { SampleSection } from './SampleSection'
import { SampleStrip } from './SampleStrip'
import { UnsavedQueriesSection } from './UnsavedQueriesSection'
import './home.css'

/**
 * Read once when the module loads; these values do not change while the program runs.
 */
const { productName, editionLabel, version } = APP_BRANDING

/** The home view: every saved connection, and a way to the next. */
export const FirstLaunchView = () => {
  // The single source of time for the view. Passing it down spares each card a timer of its own.
  const now = useMinute()
  // Supplies more than the backdrop: `active` affects the style of the button below, and `source`
  // decides whether the holiday pill appears.
  const background = useHomeBackground()
  // Subscribed, so that the view changes form as soon as the first connection is saved or the last
  // one is removed.
  const connections = useWorkbenchStore((state) => state.connections)
  // Taken through `getState()` without a subscription, since only the actions are needed and they
  // are called from event handlers.
  const { openConnectModal, openOpenProjectModal } = useWorkbenchStore.getState()
  // Chooses between two statements on how long passwords last, so the note fits the system the
  // program runs on.
  const hasKeychain = useHasKeychain()
  const hasConnections = connections.length > 0
  // Built once and placed in the "Recent Connections" section of either form. It is primary when
  // connections exist. Without any it steps back to 'quiet' in favour of the large cards, or to
  // 'standard' when a background is active.
  const newConnection = (
    <Button
      variant={hasConnections ? 'primary' : background.active ? 'standard' : 'quiet'}
      icon={Plus}
      className="in-data-[has-bg=true]:ring-1 ring-surface/60"
      onClick={() => openConnectModal()}
    >
      New Connection
    </Button>
  )
  return (
    <BackgroundSurface resolution={background} className="home-glow h-full">
      <div className="@container min-h-0 flex-1 overflow-y-auto">
        <div className="mx-auto max-w-320 px-[clamp(16px,4.2cqw,44px)] pt-9 pb-14 [--gap:26px] [@media(height<760px)]:pt-8 [@media(height<760px)]:[--gap:20px]">
          <header className="mb-(--gap) flex items-start justify-between gap-4">
            <div className="home-greeting kx-glass-card min-w-0">
              <Greeting now={now} />
              <p className="mt-1 text-balance text-lg text-secondary @max-3xl:text-base">
                {hasConnections
                  ? 'Jump back into a saved connection, open a project, or add a new data source.'
                  : 'Connect a database, open a project, or drop a file.'}
              </p>
            </div>
            <Button icon={FolderOpen} onClick={() => openOpenProjectModal()}>
              Open Project…
            </Button>
          </header>
          {hasConnections ? (
            <div className="grid grid-cols-[minmax(0,1fr)] gap-(--gap)">
              <UnsavedQueriesSection />
              <HomeSection title="Recent Connections" count={connections.length} action={newConnection}>
                <CardGrid>
                  {connections.map((connection) => (
                    <ConnectionCard key={connection.id} connection={connection} now={now} />
                  ))}
                </CardGrid>
              </HomeSection>
              <HomeSection title="Add New Source">
                <QuickConnectGrid compact />
              </HomeSection>
              <SampleStrip />
            </div>
          ) : (
            <div className="grid grid-cols-[minmax(0,1fr)] gap-(--gap)">
              <UnsavedQueriesSection />
              <QuickConnectGrid compact={false} />
              <SampleSection />
              <HomeSection title="Recent Connections" action={newConnection}>
                <p className="kx-glass-section-heading flex items-center gap-2 text-muted">
                  <Lock />
                  No saved connections yet.{' '}
                  {hasKeychain
                    ? 'Credentials are encrypted locally in your OS Keychain.'
                    : 'Without an OS keychain, passwords last until the program ends.'}
                </p>
              </HomeSection>
            </div>
          )}
        </div>
      </div>
      {background.source === 'holiday' && (
        <div className="absolute right-4 bottom-10.5">
          <HolidayPill holiday={background.activeHoliday} />
        </div>
      )}
      <footer className="kx-glass-footer flex h-7.5 shrink-0 items-center justify-between gap-4 whitespace-nowrap border-line border-t px-4 text-muted text-xs">
        <Truncate>{editionLabel}</Truncate>
        <span>
          {productName} · v{version}
        </span>
      </footer>
    </BackgroundSurface>
  )
}
