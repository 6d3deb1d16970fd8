/*
 * Shows the export dialog with its destination, scope, file name, compatibility verdict and a
 * preview of the active sheet, and starts the export. The choices belong to the parent and go back
 * to it through onChange as patches, while the file name and the busy state live here and end with
 * the dialog. Format, scope and the route to Numbers are derived from the choices at each render,
 * so that the controls and the request agree. Saving the workbook is left to onSaveWorkbook.
 */
import {
  ChartColumn,
  Check,
  ClipboardCopy,
  Cloud,
  Download,
  FileSpreadsheet,
  FileText,
  Save,
} from 'lucide-react'
import { useEffect, useMemo, useState } from 'react'
import { FilePreview } from '@/frontend/common/FilePreview'
import { workbench } from '@/frontend/shell/workbench'
import { Button } from '@/frontend/ui/Button'
import { Checkbox } from '@/frontend/ui/Checkbox'
import { Field } from '@/frontend/ui/Field'
import { Dialog } from '@/frontend/ui/overlay/Dialog'
import { Pill } from '@/frontend/ui/Pill'
import { SegmentedControl } from '@/frontend/ui/SegmentedControl'
import { Spinner } from '@/frontend/ui/Spinner'
import { TextField } from '@/frontend/ui/TextField'
import { TilePicker } from '@/frontend/ui/TilePicker'
import { findSourceSheet } from '@/frontend/worksheets/actions/refreshSourceData'
import { useScene, useWorksheet } from '@/frontend/worksheets/worksheetContext'
import { useWorksheetStore } from '@/frontend/worksheets/worksheetStore'
import { countOf } from '@/shared/counts'
import { checkWorkbookCompatibility } from '@/shared/worksheets/compatibility'
import type { OpenSheet } from '@/shared/worksheets/openWorkbook'
import { Preflight } from './Preflight'
import {
  type ExportChoices,
  effectiveScope,
  estimateBytes,
  exportWorkbook,
  formatOf,
  handleCopyForGoogleSheets,
  previewOf,
  proposedFilename,
} from './workbookExport'

/**
 * `as const` keeps each value a literal, so the picked one can be typed as an export target and
 * not as just a string. Numbers can be picked without the app being there: only its detail line
 * changes, and an .xlsx is written all the same.
 */
const destinations = (hasAppleNumbers: boolean) =>
  [
    {
      value: 'excel',
      label: 'Microsoft Excel',
      detail: '.xlsx · Live formulas & sheets',
      icon: FileSpreadsheet,
    },
    {
      value: 'apple_numbers',
      label: 'Apple Numbers',
      detail: hasAppleNumbers ? '.xlsx · Open in Numbers' : '.xlsx · Numbers-ready',
      icon: ChartColumn,
    },
    { value: 'google_sheets', label: 'Google Sheets', detail: '.xlsx · Drive or Paste', icon: Cloud },
    { value: 'csv', label: 'CSV', detail: '.csv · Values snapshot', icon: FileText },
  ] as const

/** False until the back end has answered, and when it cannot. */
const useHasAppleNumbers = (): boolean => {
  const [hasAppleNumbers, setHasAppleNumbers] = useState(false)
  // Asked once per mount, as the dependency list is empty. The answer comes after the first
  // render, so the dialog starts with the wording for a machine without Numbers and may then
  // switch.
  useEffect(() => {
    // The second handler takes a rejection, which would otherwise go unhandled, and leaves the
    // state false.
    workbench.worksheets.getEcosystemInfo().then(
      (info) => setHasAppleNumbers(info.hasAppleNumbers),
      () => {},
    )
  }, [])
  return hasAppleNumbers
}

/** The typed name stays until another name is proposed. */
const useFilename = (proposed: string) => {
  // The text is stored together with the proposal it was typed under. That is how a new proposal
  // is noticed.
  const [field, setField] = useState({ proposed, text: proposed })
  // Set during render and not in an effect, so React renders again before the outdated name is
  // painted. The comparison ends the repetition, as the stored proposal then equals the new one.
  // Going from Excel to CSV changes the ending and so replaces a typed name, while going from
  // Excel to Numbers proposes the same text and keeps it.
  if (field.proposed !== proposed) setField({ proposed, text: proposed })
  return [field.text, (text: string) => setField({ proposed, text })] as const
}

const SaveState = ({ onSaveWorkbook }: { onSaveWorkbook: () => Promise<void> }) => {
  const { id } = useWorksheet()
  const isDraft = useScene(({ workbook }) => workbook.isDraft)
  const isDirty = useWorksheetStore((state) => state.isWorkbookDirty(id))
  // Either flag is enough for the button: a draft counts as unsaved even if the store doesn't call
  // it dirty.
  return isDraft || isDirty ? (
    <Button variant="warning" size="small" icon={Save} onClick={() => void onSaveWorkbook()}>
      Unsaved · Save to Worksheets
    </Button>
  ) : (
    <Pill tone="mint" icon={Check}>
      Saved in Worksheets
    </Pill>
  )
}

const CopyPanel = ({ sheet }: { sheet: OpenSheet }) => {
  const [isCopying, setIsCopying] = useState(false)
  const copy = async () => {
    setIsCopying(true)
    // This needs no try around it, because the helper catches its own failures and shows them as
    // toasts. The busy state is therefore cleared after a failed copy as well.
    await handleCopyForGoogleSheets(sheet)
    setIsCopying(false)
  }
  return (
    <div className="flex items-center gap-3 rounded-lg border border-line bg-subtle px-3 py-2">
      <div className="min-w-0 flex-1">
        <h3 className="font-medium">Need it in Google Sheets right now?</h3>
        <p className="text-secondary text-sm">Paste directly into a new spreadsheet, with no cloud login.</p>
      </div>
      <Button icon={ClipboardCopy} busy={isCopying} onClick={() => void copy()}>
        Copy Sheet with Formulas
      </Button>
    </div>
  )
}

interface WorksheetExportModalProps {
  choices: ExportChoices
  /**
   * Takes only the fields that change. The parent merges them into the others.
   */
  onChange: (patch: Partial<ExportChoices>) => void
  onSaveWorkbook: () => Promise<void>
  onClose: () => void
}

/** Writes the workbook as it is in memory, saved or not. */
export const WorksheetExportModal = ({
  choices,
  onChange,
  onSaveWorkbook,
  onClose,
}: WorksheetExportModalProps) => {
  const workbook = useScene((scene) => scene.workbook)
  const sheet = useScene((scene) => scene.sheet)
  // Undefined when there is no source sheet or it has no binding. The filter in the dialog's
  // description then drops it together with its separator.
  const connectionName = useScene((scene) => findSourceSheet(scene)?.sourceBinding?.connectionName)
  const hasAppleNumbers = useHasAppleNumbers()
  const [isExporting, setIsExporting] = useState(false)

  const { name, sheets } = workbook
  const format = formatOf(choices.target)
  // With CSV this is 'active_sheet' even while choices.scope says 'all_sheets'. Back on a workbook
  // format, the earlier choice shows again.
  const scope = effectiveScope(choices)
  // Needs both the target and the installed app. It picks the checkbox in the footer and, in
  // exportWorkbook, which of the two opening choices counts.
  const goesToNumbers = choices.target === 'apple_numbers' && hasAppleNumbers
  const [filename, setFilename] = useFilename(proposedFilename(name, format))
  // This check and the estimate below are kept between renders, so typing a file name doesn't
  // repeat them. They compare by identity: an edit has to produce a new sheets array, or the old
  // results would stay.
  const report = useMemo(() => checkWorkbookCompatibility({ sheets }), [sheets])
  const bytes = useMemo(() => estimateBytes(sheets, sheet, format), [sheets, sheet, format])
  // Shows the active sheet even when all sheets are exported.
  const { titles, rows, rowCount } = previewOf(sheet)

  const handleExport = async () => {
    setIsExporting(true)
    const isWritten = await exportWorkbook(workbook, choices, { filename, goesToNumbers })
    setIsExporting(false)
    // A closed path picker and a failed export both give false. The dialog then stays open, with
    // its file name and choices ready for another try.
    if (isWritten) onClose()
  }
  // Numbers is named only if it is the target, is installed and its box is ticked. With the box
  // cleared the file is still written, under the plain label.
  const runLabel = goesToNumbers && choices.opensInNumbers ? 'Export & Open in Numbers' : 'Export Workbook…'

  return (
    <Dialog
      size="lg"
      icon={Download}
      title="Export Workbook"
      description={[name, countOf(sheets.length, 'sheet'), connectionName].filter(Boolean).join(' · ')}
      aside={<SaveState onSaveWorkbook={onSaveWorkbook} />}
      closeLabel="Close export modal"
      onClose={onClose}
      submit={{
        label: isExporting ? 'Exporting…' : runLabel,
        icon: isExporting ? Spinner : undefined,
        busy: isExporting,
        run: () => void handleExport(),
      }}
      footer={
        goesToNumbers ? (
          <Checkbox
            checked={choices.opensInNumbers}
            onChange={(opensInNumbers) => onChange({ opensInNumbers })}
          >
            Open in Apple Numbers
          </Checkbox>
        ) : (
          <Checkbox checked={choices.opensFile} onChange={(opensFile) => onChange({ opensFile })}>
            Open file after export
          </Checkbox>
        )
      }
    >
      <div className="flex flex-col gap-3">
        <Preflight
          report={report}
          showsDetails={choices.showsDetails}
          onShowDetails={(showsDetails) => onChange({ showsDetails })}
        />
        <TilePicker
          aria-label="Destination"
          options={destinations(hasAppleNumbers)}
          value={choices.target}
          onChange={(target) => onChange({ target })}
          columns={4}
        />
        <CopyPanel sheet={sheet} />
        <div className="flex gap-3">
          <Field label="Sheets to Export">
            <SegmentedControl
              options={[
                { value: 'all_sheets', label: `All sheets (${sheets.length})`, disabled: format === 'csv' },
                { value: 'active_sheet', label: 'Active sheet only' },
              ]}
              value={scope}
              onChange={(scope) => onChange({ scope })}
            />
          </Field>
          <Field label="Filename" className="flex-1">
            <TextField value={filename} onChange={setFilename} className="font-mono text-sm" />
          </Field>
        </div>
        {format === 'csv' && (
          <Checkbox checked={choices.sanitizesCsv} onChange={(sanitizesCsv) => onChange({ sanitizesCsv })}>
            Sanitize CSV formula injection (prefix untrusted =, +, @ strings)
          </Checkbox>
        )}
        <FilePreview
          filename={filename}
          facts={[
            `${rowCount.toLocaleString()} rows`,
            countOf(scope === 'all_sheets' ? sheets.length : 1, 'sheet'),
            `${report.totalFormulas} formulas`,
          ]}
          bytes={bytes}
          titles={titles}
          rows={rows}
          empty="Empty worksheet — add cells or formulas to see preview rows."
        />
      </div>
    </Dialog>
  )
}
