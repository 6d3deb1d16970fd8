/*
 * Draws one entry of the file list: an icon chosen by the extension, the name, the size and the
 * time of change. It also holds the row height and the grid, which the list and its head need to
 * line up with the rows. Position, id and mouse handlers come from the list through the rest
 * props.
 */
import {
  Braces,
  Database,
  File,
  FileArchive,
  FileImage,
  FileSpreadsheet,
  FileText,
  Folder,
  Presentation,
} from 'lucide-react'
import type { ComponentProps } from 'react'
import type { FolderEntry } from '@/bridge/shell'
import { cx } from '@/frontend/ui/cx'
import type { Icon } from '@/frontend/ui/icon'
import { TruncateMiddle } from '@/frontend/ui/TruncateMiddle'
import { changedText, sizeText } from './fileFacts'

/**
 * Extensions are in lower case, with one space between them, because they are split at spaces and
 * looked up in lower case.
 */
const kinds: [Icon, string][] = [
  [Database, 'sqlite sqlite3 db db3 accdb mdb duckdb parquet'],
  [FileSpreadsheet, 'csv tsv xlsx xlsm xls ods'],
  [Braces, 'json sql xml html'],
  [FileImage, 'png jpg jpeg svg gif webp'],
  [FileArchive, 'zip gz tar 7z'],
  [FileText, 'txt md pdf docx log'],
  [Presentation, 'pptx ppt'],
]

/**
 * Turned around once into a map from extension to icon, so that drawing a row takes a single
 * lookup.
 */
const icons = new Map(
  kinds.flatMap(([icon, extensions]) => extensions.split(' ').map((name) => [name, icon])),
)

/**
 * Only the part after the last dot counts: “backup.tar.GZ” is looked up as “gz”. A name without a
 * dot is looked up whole, since -1 + 1 is 0, so “README” gets the plain file icon.
 */
const fileIcon = (name: string): Icon =>
  icons.get(name.slice(name.lastIndexOf('.') + 1).toLowerCase()) ?? File

/**
 * In pixels. `FileList` places and scrolls by it, so it has to agree with the `h-7` of the row.
 */
export const rowHeight = 28

/**
 * Name, size and changed. Shared with the head, so the widths are set in one place.
 */
export const columns = 'grid grid-cols-[minmax(0,1fr)_84px_120px] items-center gap-3 px-2.5'

interface FileRowProps extends ComponentProps<'div'> {
  entry: FolderEntry
  selected: boolean
}

export const FileRow = ({ entry, selected, ...rest }: FileRowProps) => {
  const { name, kind, size, modifiedAt, hidden } = entry
  const Icon = kind === 'folder' ? Folder : fileIcon(name)
  // A folder shows no size, and the label drops the empty part, so no stray comma is read out.
  const facts = { size: kind === 'file' ? sizeText(size) : '', changed: changedText(modifiedAt, new Date()) }
  return (
    // biome-ignore lint/a11y/useFocusableInteractive: the focus stays on the list, which names the selected row
    <div
      role="option"
      aria-selected={selected}
      aria-label={[name, facts.size, facts.changed].filter(Boolean).join(', ')}
      className={cx(
        columns,
        'absolute inset-x-1.5 h-7 rounded-md',
        selected
          ? 'bg-pick group-focus-visible:outline-2 group-focus-visible:outline-accent group-focus-visible:-outline-offset-2'
          : 'hover:bg-hover',
      )}
      {...rest}
    >
      <span className={cx('flex min-w-0 items-center gap-2', hidden && 'opacity-65')}>
        <span className={kind === 'folder' ? 'text-accent *:fill-accent/15' : 'text-muted'}>
          <Icon className="size-4" />
        </span>
        <TruncateMiddle>{name}</TruncateMiddle>
      </span>
      <span className="text-right font-mono text-secondary text-sm tabular-nums">{facts.size}</span>
      <span className="text-right text-muted text-sm tabular-nums">{facts.changed}</span>
    </div>
  )
}
