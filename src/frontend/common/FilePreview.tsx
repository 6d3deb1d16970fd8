import type { ReactNode } from 'react'
import { DataTable } from '@/frontend/ui/DataTable'
import { Truncate } from '@/frontend/ui/Truncate'
import { formatByteEstimate } from '@/shared/counts'

interface FilePreviewProps {
  filename: string
  /** Such as "12 rows". */
  facts: readonly string[]
  /** An estimate. */
  bytes: number
  titles: readonly string[]
  rows: readonly (readonly string[])[]
  /** Said when there are no columns. */
  empty?: string
  /** Warnings, above the rows. */
  children?: ReactNode
}

/** How a file that is about to be written begins, and how long it gets. */
export const FilePreview = ({ filename, facts, bytes, titles, rows, empty, children }: FilePreviewProps) => (
  <section aria-label="Preview" className="flex flex-col gap-1.5">
    <div className="flex items-baseline gap-3 text-sm">
      <Truncate className="flex-1 font-mono text-secondary">{filename}</Truncate>
      <span className="shrink-0 text-muted tabular-nums">
        {[...facts, formatByteEstimate(bytes)].join(' · ')}
      </span>
    </div>
    {children}
    <DataTable
      aria-label="First rows"
      className="[&>table]:table-fixed [&_:is(td,th)]:px-2 [&_th]:truncate"
      columns={titles.map((title, index) => ({
        key: String(index),
        title,
        cell: ({ texts }: { key: string; texts: readonly string[] }) => (
          <Truncate className="font-mono text-sm">{texts[index]}</Truncate>
        ),
      }))}
      rows={rows.map((texts, index) => ({ key: String(index), texts }))}
      rowKey={({ key }) => key}
      empty={titles.length === 0 ? empty : undefined}
    />
  </section>
)
