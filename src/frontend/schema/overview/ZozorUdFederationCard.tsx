/*
 * Offers a ready-made demo that joins three sources, with one button for each way to open it. A
 * click records its mode, waits for the launcher and then clears the mode again; all buttons take
 * their busy and disabled states from that single value. The visual join and the insight are
 * offered only to users with the matching capabilities.
 */
import { ChartColumn, GitBranch, Layers, Play } from 'lucide-react'
import { Fragment, useState } from 'react'
import { getEngineIcon } from '@/frontend/common/engineIcons'
import { type DemoMode, launchZozorUdFederationDemo } from '@/frontend/federation/zozorUdDemo'
import { useCapabilities } from '@/frontend/roles/roleStore'
import { Button } from '@/frontend/ui/Button'
import type { Icon } from '@/frontend/ui/icon'
import { Pill } from '@/frontend/ui/Pill'
import { Tag } from '@/frontend/ui/Tag'
import { tinted } from '@/frontend/ui/tinted'
import { OverviewSection } from './OverviewSection'

/**
 * Built once at module level, so the tinted icons stay the same objects from one render to the
 * next. `name` serves as the React key and must be unique. The card's note, "3 engines", is fixed
 * text and doesn't follow this list.
 */
const SOURCES = [
  { icon: tinted(getEngineIcon('sqlite'), 'text-accent'), engine: 'SQLite', name: 'Orders' },
  { icon: tinted(getEngineIcon('excel'), 'text-mint-fg'), engine: 'Excel', name: 'RegionalTargets' },
  { icon: tinted(getEngineIcon('csv'), 'text-warm'), engine: 'CSV', name: 'regions.csv' },
]

/**
 * Accepts plain text only, so a nested element is a type error.
 */
const Strong = ({ children }: { children: string }) => (
  <strong className="font-semibold text-strong">{children}</strong>
)

/** Offers to join the sample's orders with its two companion files. */
export const ZozorUdFederationCard = () => {
  const { showBrackwell, showInsights } = useCapabilities()
  // Null while nothing is launching. One value for all the buttons means that two modes can't both
  // be shown as busy.
  const [launchingFedDemo, setLaunchingFedDemo] = useState<DemoMode | null>(null)

  const handleLaunchZozorUdFederation = async (mode: DemoMode) => {
    // Set before the wait, so that the busy state shows for as long as the launch takes.
    setLaunchingFedDemo(mode)
    await launchZozorUdFederationDemo(mode)
    // Comes after the `await`: clearing it sooner would enable the other buttons while the demo is
    // still being staged.
    setLaunchingFedDemo(null)
  }
  // Called as a plain function, not used as a component: defined inside the render, a component
  // would be a new type each time and its button would be remounted. While 'sql' launches, that
  // button is busy and the others are disabled; only 'sandbox' has the primary look.
  const button = (mode: DemoMode, icon: Icon, label: string) => (
    <Button
      variant={mode === 'sandbox' ? 'primary' : 'standard'}
      icon={icon}
      busy={launchingFedDemo === mode}
      disabled={launchingFedDemo !== null && launchingFedDemo !== mode}
      onClick={() => void handleLaunchZozorUdFederation(mode)}
    >
      {label}
    </Button>
  )

  return (
    <OverviewSection
      icon={Layers}
      title="Cross-Source Federation Sandbox · ZozorUD Sample"
      badge={<Tag tone="sky">Local DuckDB · Read-Only</Tag>}
      note="3 engines · 1 local query"
    >
      <div className="flex flex-wrap items-center justify-between gap-x-4 gap-y-2.5 px-3.5 py-3">
        <p className="w-full text-pretty text-secondary">
          Try joining <Strong>ZozorUD</Strong> orders with the companion <Strong>Excel</Strong> Q4 targets
          sheet and <Strong>CSV</Strong> regional directory in one live in-memory DuckDB sandbox — no server
          setup required.
        </p>
        <div className="flex flex-wrap items-center gap-1.5">
          {SOURCES.map(({ icon, engine, name }, place) => (
            <Fragment key={name}>
              {place > 0 && <span className="text-muted">+</span>}
              <Pill icon={icon}>
                {engine} · <span className="font-mono text-xs">{name}</span>
              </Pill>
            </Fragment>
          ))}
        </div>
        <div className="flex flex-wrap gap-1.5">
          {button(
            'sandbox',
            Layers,
            launchingFedDemo === 'sandbox' ? 'Staging 3 Sources…' : 'Open Sandbox Demo',
          )}
          {button('sql', Play, 'Run Joined SQL')}
          {showBrackwell && button('wizard', GitBranch, 'Visual Join')}
          {showInsights && button('insight', ChartColumn, 'Build Insight')}
        </div>
      </div>
    </OverviewSection>
  )
}
