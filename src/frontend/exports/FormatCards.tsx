/*
 * Offers the four export formats as tiles, showing the dialog store's choice and sending a new one
 * to selectFormat.
 */
import { CodeXml, FileBracesCorner, FileSpreadsheet, FileText } from 'lucide-react'
import { TilePicker } from '@/frontend/ui/TilePicker'
import { useExportDialog } from './exportDialogStore'

/**
 * The const assertion keeps each value a literal such as 'csv' instead of a plain string. Tiles
 * are laid out four to a line, so a fifth would wrap.
 */
const FORMAT_CARDS = [
  { value: 'xlsx', detail: '.xlsx', label: 'Excel Workbook', icon: FileSpreadsheet },
  { value: 'csv', detail: '.csv', label: 'Comma-Separated', icon: FileText },
  { value: 'json', detail: '.json', label: 'JSON Array', icon: FileBracesCorner },
  { value: 'sql', detail: '.sql', label: 'SQL INSERT', icon: CodeXml },
] as const

export const FormatCards = () => {
  const format = useExportDialog((state) => state.format)
  const selectFormat = useExportDialog((state) => state.selectFormat)
  return (
    <TilePicker
      aria-label="Format"
      options={FORMAT_CARDS}
      value={format}
      onChange={selectFormat}
      className="grid-cols-4! [&_input:checked+span]:text-accent"
    />
  )
}
