import { type Filter, toggleFilter } from '@/briefcase/filters'
import type { Page } from '@/briefcase/pageState'
import type { PageTheme } from '@/briefcase/pageTheme'
import type { BriefcasePayloadTile } from '@/shared/exports/briefcasePayload'
import { isSafeColor } from '@/shared/exports/safeValues'

/** Runs once the tile is in the document and has its size. May return a cleanup for the next redraw. */
export type Mount = () => (() => void) | undefined

/** What a tile is drawn from. */
export interface TileView {
  tile: BriefcasePayloadTile
  page: Page
  theme: PageTheme
  /** The start of the keys of the tile's elements. */
  key: string
  /** Clicks on it set filters. */
  isSource: boolean
  onMount: (mount: Mount) => void
}

export const select = ({ page }: TileView, filter: Filter): void => {
  if (filter.field && filter.value.trim()) page.change({ filters: toggleFilter(page.filters, filter) })
}

export const resolveAccent = ({ theme }: TileView, color: string): string =>
  isSafeColor(color) ? theme.adapt(color) : theme.color('primaryAccent')
