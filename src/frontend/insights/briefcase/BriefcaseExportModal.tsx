/*
 * Shows the dialog that exports visuals as one interactive HTML file and reports how that went.
 * The caller supplies default titles, a tile count and a function that lists the visuals. On
 * submit the dialog waits for the insight to load, lists its visuals, and hands them to the
 * exporter with the cross filters, the chosen options and the scene. The reply becomes a note at
 * the end of the dialog, and a finished report can open in the browser.
 */
import {
  Download,
  ExternalLink,
  Globe,
  Image,
  ListFilter,
  Moon,
  Palette,
  ShieldCheck,
  Sun,
  SunMoon,
} from 'lucide-react'
import { useState } from 'react'
import { selectActiveBrandKit, useBrandKitStore } from '@/frontend/appearance/brandKitStore'
import { useThemeStore } from '@/frontend/appearance/themeStore'
import { awaitInsight } from '@/frontend/insights/exports/awaitInsight'
import type { ExportScene } from '@/frontend/insights/exports/exportLook'
import type { ShownVisual } from '@/frontend/insights/exports/shownVisual'
import type { InsightSession } from '@/frontend/insights/store/insightSession'
import { showToast } from '@/frontend/shell/toasts'
import { workbench } from '@/frontend/shell/workbench'
import { Button } from '@/frontend/ui/Button'
import { Callout } from '@/frontend/ui/Callout'
import { Field } from '@/frontend/ui/Field'
import { Dialog } from '@/frontend/ui/overlay/Dialog'
import { SegmentedControl } from '@/frontend/ui/SegmentedControl'
import { SwitchRow } from '@/frontend/ui/SwitchRow'
import { TextField } from '@/frontend/ui/TextField'
import { Truncate } from '@/frontend/ui/Truncate'
import { countOf } from '@/shared/counts'
import { extractErrorMessage } from '@/shared/errorMessage'
import type { BriefcaseExportResult } from '@/shared/exports/briefcaseExport'
import { fileNameOf } from '@/shared/fileNameOf'
import type { Canceled } from '@/shared/outcome'
import { writeNumber } from '@/shared/typedValues'
import { exportBriefcase } from './exportBriefcase'

const MEGABYTE = 1024 * 1024

/**
 * Sizes from 1 MB up get two decimals, smaller ones whole kilobytes. The minimum of 1 keeps a file
 * of 200 bytes, which rounds to 0, from reading as "0 KB".
 */
const formatSize = (bytes: number): string =>
  bytes >= MEGABYTE
    ? `${writeNumber((bytes / MEGABYTE).toFixed(2))} MB`
    : `${Math.max(1, Math.round(bytes / 1024))} KB`

/**
 * Canceling is excluded, so a note has only success and failure to tell apart.
 */
type Outcome = Exclude<BriefcaseExportResult, Canceled>

/**
 * A failure to open shows as a toast and leaves the note alone, because the export itself did
 * succeed.
 */
const openReport = async (filePath: string): Promise<void> => {
  const outcome = await workbench.insights.openHtmlBriefcase(filePath)
  if (!outcome.ok) showToast(`Could not open the report\n${outcome.error}`, 'error')
}

const OutcomeNote = ({ outcome }: { outcome: Outcome }) => {
  // An empty error text would leave the callout blank, hence the fallback sentence.
  if (!outcome.ok) {
    return <Callout kind="error">{outcome.error || 'Could not export Interactive HTML Briefcase.'}</Callout>
  }
  const { filePath, byteSize } = outcome
  return (
    <Callout
      kind="success"
      action={
        <Button size="small" onClick={() => void openReport(filePath)}>
          Open
        </Button>
      }
    >
      <Truncate>{`Exported Interactive Briefcase (${fileNameOf(filePath)} · ${formatSize(byteSize)})`}</Truncate>
    </Callout>
  )
}

/** In a low window the outcome, the last line of the dialog, would be scrolled out of sight. */
const showWhole = (element: HTMLElement | null) => {
  // React calls this ref with the element when the note mounts and with null when it goes, hence
  // the optional call. Being defined outside the component, it keeps its identity, so typing in
  // the dialog doesn't scroll the note into view again.
  element?.scrollIntoView({ block: 'center' })
}

export interface BriefcaseDialogProps {
  scene: ExportScene
  onClose: () => void
}

interface BriefcaseExportModalProps extends BriefcaseDialogProps {
  defaultTitle: string
  defaultSubtitle: string
  tileCount: number
  /**
   * Decides both whether the slicer switch is offered and whether it starts switched on.
   */
  hasSlicers: boolean
  /** Called once all has loaded. */
  listVisuals: (session: InsightSession, title: string) => ShownVisual[]
}

/**
 * The defaults only seed the state on mount. Later changes to those props don't overwrite what the
 * user has typed.
 */
export const BriefcaseExportModal = (props: BriefcaseExportModalProps) => {
  const { tileCount, hasSlicers, scene, listVisuals, onClose } = props
  const hasActiveBackground = scene.background.active
  const currentThemeMode = useThemeStore((state) => state.resolvedMode)
  // Selects just the name, so other changes to the brand kit cause no render. It is undefined when
  // no kit is active, and then the stamp's switch isn't offered.
  const activeBrandKitName = useBrandKitStore((state) => selectActiveBrandKit(state)?.name)
  const [title, setTitle] = useState(props.defaultTitle)
  const [subtitle, setSubtitle] = useState(props.defaultSubtitle)
  // 'match' is kept as a choice of its own and resolved to the app's mode only on export, so a
  // theme change while the dialog is open still counts.
  const [appearance, setAppearance] = useState<'match' | 'light' | 'dark'>('match')
  // A switch whose feature was absent on opening starts as false. As long as it stays hidden the
  // user can't change it, so the exporter is told to leave that feature out.
  const [choices, setChoices] = useState({
    allowThemeToggle: true,
    includeSlicers: hasSlicers,
    includeBrandStamp: activeBrandKitName !== undefined,
    includeBackground: hasActiveBackground,
  })
  // Kept apart from the choices because those are spread into the exporter's options, while this
  // one only concerns the dialog.
  const [opensAfterExport, setOpensAfterExport] = useState(true)
  const [isExporting, setIsExporting] = useState(false)
  const [outcome, setOutcome] = useState<Outcome>()

  const handleSubmit = async () => {
    // A submit during a running export is ignored.
    if (isExporting) return
    setIsExporting(true)
    // Removes the old note, so a second export mounts a new one, which is scrolled into view
    // again.
    setOutcome(undefined)
    try {
      // Visuals and cross filters are both taken from this one session, so they describe the same
      // state of the insight. Listing the visuals before the wait could miss rows that are still
      // loading.
      const session = await awaitInsight()
      // The file holds a fixed mode, so 'match' has to become light or dark here.
      const options = {
        title: title.trim(),
        subtitle: subtitle.trim(),
        defaultThemeMode: appearance === 'match' ? currentThemeMode : appearance,
        ...choices,
      }
      const visuals = listVisuals(session, options.title)
      const reply = await exportBriefcase(visuals, session.crossFilters, options, scene)
      // Canceling is no failure: the dialog stays open without a note, ready for another try.
      if (!('canceled' in reply)) setOutcome(reply)
      // Not awaited, so the dialog stops being busy without waiting for the report to open.
      if (reply.ok && opensAfterExport) void openReport(reply.filePath)
    } catch (error) {
      // Errors thrown while loading, listing or exporting end in the same kind of note as a
      // refused export.
      setOutcome({ ok: false, error: extractErrorMessage(error) || 'Unexpected export error.' })
    }
    // Reached after success, cancel and failure alike, since the catch above doesn't rethrow.
    // Without it the dialog would stay busy.
    setIsExporting(false)
  }
  // Yields the checked state and handler of one switch, to be spread into its row. A change copies
  // the other choices, because setting the state replaces the whole object.
  const bind = (choice: keyof typeof choices) => ({
    checked: choices[choice],
    onChange: (checked: boolean) => setChoices({ ...choices, [choice]: checked }),
  })

  return (
    <Dialog
      size="lg"
      icon={Globe}
      title="Interactive HTML Briefcase"
      description={`Package ${countOf(tileCount, 'visual')} into a single offline interactive .html file.`}
      closeLabel="Close Interactive HTML Briefcase export dialog"
      footer={<span className="text-muted text-sm">Strict offline CSP · Works in any browser</span>}
      cancel={outcome?.ok ? 'Done' : 'Cancel'}
      submit={{
        label: isExporting ? 'Exporting…' : 'Export .html',
        icon: Download,
        disabled: !title.trim(),
        run: handleSubmit,
      }}
      busy={isExporting}
      onClose={onClose}
    >
      <div className="grid grid-cols-1 gap-3">
        <div className="grid grid-cols-2 gap-3">
          <Field label="Report Title">
            <TextField placeholder="Quarterly Executive Summary" value={title} onChange={setTitle} />
          </Field>
          <Field label="Subtitle (optional)">
            <TextField placeholder="Prepared for executive review" value={subtitle} onChange={setSubtitle} />
          </Field>
        </div>
        <div className="flex items-center justify-between">
          <span className="font-medium text-secondary text-sm">Initial Appearance</span>
          <SegmentedControl
            aria-label="Initial Briefcase appearance"
            options={[
              {
                value: 'match',
                label: `Match (${currentThemeMode === 'dark' ? 'Dark' : 'Light'})`,
                icon: SunMoon,
              },
              { value: 'light', label: 'Light', icon: Sun },
              { value: 'dark', label: 'Dark', icon: Moon },
            ]}
            value={appearance}
            onChange={setAppearance}
          />
        </div>
        <div className="divide-y divide-line rounded-lg border border-line">
          <SwitchRow
            icon={SunMoon}
            label="Allow viewer Light/Dark toggle"
            description="Embeds both Light and Dark palette tokens inside the report."
            {...bind('allowThemeToggle')}
          />
          {hasSlicers && (
            <SwitchRow
              icon={ListFilter}
              label="Include interactive slicers & cross-filtering"
              description="Let recipients click chart marks and filter across tiles offline."
              {...bind('includeSlicers')}
            />
          )}
          {activeBrandKitName !== undefined && (
            <SwitchRow
              icon={Palette}
              label="Include Brand Kit stamp"
              description={`Apply ${activeBrandKitName} logo, colors, and white-label footer.`}
              {...bind('includeBrandStamp')}
            />
          )}
          {hasActiveBackground && (
            <SwitchRow
              icon={Image}
              label="Include Custom Background"
              description="Embed the active backdrop image, tint, and readability scrim."
              {...bind('includeBackground')}
            />
          )}
          <SwitchRow
            icon={ExternalLink}
            label="Open in browser after export"
            description="Preview the generated standalone .html file immediately."
            checked={opensAfterExport}
            onChange={setOpensAfterExport}
          />
        </div>
        <Callout kind="info" icon={ShieldCheck} title="100% Offline & Private Snapshot">
          <p className="text-secondary text-sm">
            Zero external network calls · Zero database credentials, file paths, or SQL queries included.
          </p>
        </Callout>
        {outcome && (
          <div ref={showWhole}>
            <OutcomeNote outcome={outcome} />
          </div>
        )}
      </div>
    </Dialog>
  )
}
