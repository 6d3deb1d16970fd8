/*
 * Shows the About dialog, with the brand and version on one side and three tabs on the other. The
 * workbench store supplies the tab to start on and is told when the dialog closes, while the tab
 * chosen afterwards lives in component state. Platform and theme values are gathered into one
 * details object, which feeds both the version summary for the clipboard and the overview tab.
 */
import { Check, Copy, X } from 'lucide-react'
import { useId, useState } from 'react'
import { BrandMark } from '@/frontend/appearance/BrandMark'
import { useThemeStore } from '@/frontend/appearance/themeStore'
import { useJustCopied } from '@/frontend/common/useJustCopied'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Button } from '@/frontend/ui/Button'
import { copyText } from '@/frontend/ui/clipboard/copyText'
import { IconButton } from '@/frontend/ui/IconButton'
import { ModalSurface } from '@/frontend/ui/overlay/ModalSurface'
import { Tabs } from '@/frontend/ui/Tabs'
import { APP_BRANDING } from '@/shared/app/branding'
import { LabsTab } from './LabsTab'
import { LegalTab } from './LegalTab'
import { OverviewTab } from './OverviewTab'
import { buildVersionSummary } from './supportDetails'

/**
 * The tab panel compares the selected tab with these literal values. A value renamed or added here
 * needs a matching condition there, or its panel stays empty.
 */
const TABS = [
  { value: 'overview', label: 'Overview' },
  { value: 'labs', label: 'Labs' },
  { value: 'legal', label: 'Legal & Notices' },
] as const

const { productName, tagline, version } = APP_BRANDING

/**
 * The summary to copy is longer than the label: the button shows just the version, but copies the
 * text that the caller built from platform and theme.
 */
const VersionPill = ({ summary }: { summary: string }) => {
  const [copied, markCopied] = useJustCopied()
  return (
    <Button
      pill
      size="small"
      variant={copied ? 'done' : 'standard'}
      icon={copied ? Check : Copy}
      title="Copy version and environment details"
      className="mt-4 min-w-30 font-mono"
      onClick={async () => {
        // The button turns to "Copied" only after copyText has resolved to a truthy value, so a
        // copy that didn't work leaves the version showing.
        if (await copyText(summary)) markCopied()
      }}
    >
      {copied ? 'Copied' : `v${version}`}
    </Button>
  )
}

/**
 * Reads the store at the moment of the call, so it needs no hook and can live outside the
 * component. The dialog surface, the cross and the labs tab all close through it.
 */
const close = () => useWorkbenchStore.getState().setAboutModalOpen(false)

export const AboutModal = () => {
  // The heading and the tagline take their element ids from this one with fixed suffixes, so the
  // three must change together.
  const id = useId()
  // Read once, without subscribing. useState takes its argument only on mount, so a later change
  // of the initial tab in the store doesn't move a dialog that is already showing.
  const [tab, setTab] = useState(useWorkbenchStore.getState().aboutModalInitialTab)
  const platform = useWorkbenchStore((state) => state.platform)
  const { paletteId, themeMode, resolvedMode } = useThemeStore()
  const details = { platform, paletteId, themeMode, resolvedMode }
  return (
    <ModalSurface
      id={id}
      description={tagline}
      onClose={close}
      className="@container m-auto max-h-[90%] w-180 max-w-[calc(100%-48px)] rounded-2xl starting:open:scale-98"
    >
      <div tabIndex={-1} data-autofocus className="flex min-h-0 outline-none @max-xl:flex-col">
        <div className="grid shrink-0 place-content-center justify-items-center border-line bg-subtle bg-linear-to-b from-warm-soft/60 to-50% p-6 text-center @xl:w-59.5 @xl:border-r dark:border-hairline">
          <span className="grid size-20 place-items-center rounded-2xl border border-line bg-surface shadow-card">
            <BrandMark size={58} />
          </span>
          <h2 id={`${id}-title`} className="mt-4 font-semibold text-xl tracking-tight">
            {productName}
          </h2>
          <p id={`${id}-description`} className="mt-1 text-balance text-secondary text-sm">
            {tagline}
          </p>
          <VersionPill summary={buildVersionSummary(details)} />
        </div>
        <div className="relative flex min-h-0 min-w-0 flex-1 flex-col">
          <Tabs aria-label="About" tabs={TABS} value={tab} onChange={setTab} className="shrink-0 px-3 pt-3" />
          <span className="absolute top-2 right-2">
            <IconButton icon={X} label="Close" onClick={close} />
          </span>
          <div role="tabpanel" className="flex h-104 flex-col gap-3 overflow-y-auto px-5 py-4">
            {tab === 'overview' && <OverviewTab details={details} />}
            {tab === 'labs' && <LabsTab onDone={close} />}
            {tab === 'legal' && <LegalTab />}
          </div>
        </div>
      </div>
    </ModalSurface>
  )
}
