/*
 * Offers the search, tag, category and created filters of the sample library. It keeps no state:
 * each control shows a field of the store's filter and sends back just that field through
 * `changeFilter`, which merges it into the rest. The filtering itself happens where the grid is
 * drawn.
 */
import type { Ref } from 'react'
import { FilterPill } from '@/frontend/ui/FilterPill'
import { SearchField } from '@/frontend/ui/SearchField'
import { Tabs } from '@/frontend/ui/Tabs'
import type { SamplePackSummary } from '@/shared/samples/samplePackSummary'
import {
  isCreated,
  type PackFilter,
  SAMPLE_INDUSTRY_CATEGORIES,
  VISUAL_TAG_FILTER_OPTIONS,
} from './packFilter'
import { VISUAL_TAG_TONES } from './packLooks'
import { changeFilter, useSampleLibraryStore } from './sampleLibraryStore'

interface PackFilterBarProps {
  /** All of them, whatever the filter. */
  packs: SamplePackSummary[]
  /**
   * Comes from the parent, whose key handler focuses the field when a slash is pressed.
   */
  searchRef: Ref<HTMLInputElement>
}

export const PackFilterBar = ({ packs, searchRef }: PackFilterBarProps) => {
  const filter = useSampleLibraryStore((state) => state.filter)
  // Counted over the unfiltered packs, so the number holds still while the user searches. At zero
  // the pill isn't rendered.
  const createdCount = packs.filter(isCreated).length
  // One tag at most is active: pressing another replaces it, and pressing the same one again sets
  // it to null. The tab counts also ignore the other filters, so with 20 packs "All" says 20 even
  // when a search leaves 3 in the grid.
  return (
    <div className="grid grid-cols-1 gap-2.5">
      <div className="flex flex-wrap items-center gap-x-3 gap-y-2">
        <SearchField
          ref={searchRef}
          label="Search samples"
          placeholder="Search industries, tables, or visuals…"
          clearLabel="Clear search"
          shortcut="/"
          className="min-w-0 flex-1 basis-80"
          value={filter.search}
          onChange={(search) => changeFilter({ search })}
        />
        <div className="flex flex-wrap gap-1">
          {VISUAL_TAG_FILTER_OPTIONS.map((tag) => (
            <FilterPill
              key={tag}
              label={tag}
              tone={VISUAL_TAG_TONES[tag]}
              pressed={filter.tag === tag}
              onClick={() => changeFilter({ tag: filter.tag === tag ? null : tag })}
            />
          ))}
        </div>
      </div>
      <div className="flex flex-wrap items-center justify-between gap-2">
        <Tabs<PackFilter['category']>
          aria-label="Industry categories"
          variant="filled"
          tabs={[
            { value: 'all', label: 'All', count: packs.length },
            ...SAMPLE_INDUSTRY_CATEGORIES.map(({ id, shortLabel }) => ({
              value: id,
              label: shortLabel,
              count: packs.filter(({ category }) => category === id).length,
            })),
          ]}
          value={filter.category}
          onChange={(category) => changeFilter({ category })}
        />
        {createdCount > 0 && (
          <FilterPill
            label="Created"
            count={createdCount}
            tone="mint"
            pressed={filter.createdOnly}
            onClick={() => changeFilter({ createdOnly: !filter.createdOnly })}
          />
        )}
      </div>
    </div>
  )
}
