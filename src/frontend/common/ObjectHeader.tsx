/*
 * Lays out the head of an object's page: icon, title and badge, with a line of facts and tags
 * below, and the buttons beside them. It holds no state, and the caller supplies all content. The
 * `min-w-0` on the nested boxes lets them shrink below their text's width, without which
 * `Truncate` could not shorten a long title.
 */
import type { ReactNode } from 'react'
import { IconTile } from '@/frontend/ui/IconTile'
import type { Icon } from '@/frontend/ui/icon'
import { Truncate } from '@/frontend/ui/Truncate'

interface ObjectHeaderProps {
  icon: Icon
  title: string
  /** What it is and where it lies; left out where nothing is known. */
  facts: readonly (string | undefined)[]
  badge?: ReactNode
  /** Behind the facts. */
  tags?: ReactNode
  /** The buttons. In a narrow window they stand below. */
  children: ReactNode
}

/**
 * Missing and empty facts are dropped before joining, so `['Table', undefined, 'main']` reads
 * "Table · main" with no stray separator.
 */
export const ObjectHeader = ({ icon, title, facts, badge, tags, children }: ObjectHeaderProps) => (
  <header className="flex flex-wrap items-center gap-x-6 gap-y-2.5 border-line border-b px-5 py-3">
    <div className="flex min-w-0 flex-auto items-center gap-3">
      <IconTile icon={icon} size="large" />
      <div className="min-w-0">
        <div className="flex min-w-0 flex-wrap items-center gap-x-2.5 gap-y-0.5">
          <h1 className="min-w-0 select-text font-semibold text-xl leading-5.5 tracking-tight">
            <Truncate>{title}</Truncate>
          </h1>
          {badge}
        </div>
        <div className="flex min-w-0 items-center gap-1.5">
          <Truncate className="select-text text-muted text-sm">{facts.filter(Boolean).join(' · ')}</Truncate>
          {tags}
        </div>
      </div>
    </div>
    <div className="flex flex-wrap items-center gap-1.5">{children}</div>
  </header>
)
