/*
 * Lets the user pick where an insight's rows come from. The button names the current source, and
 * whoever renders SourceMenu owns the open state. While open, a popover holds SourceList, which
 * filters the offers by title, closes the popover on a choice and passes the source to openSource.
 * The keyboard leads from the search field into the list.
 */
import { Database } from 'lucide-react'
import { type KeyboardEvent, useState } from 'react'
import { Button } from '@/frontend/ui/Button'
import { ListRow } from '@/frontend/ui/ListRow'
import { PopoverPanel } from '@/frontend/ui/overlay/Popover'
import { roving } from '@/frontend/ui/roving'
import { SearchField } from '@/frontend/ui/SearchField'
import { Section } from '@/frontend/ui/Section'
import { TruncateMiddle } from '@/frontend/ui/TruncateMiddle'
import type { InsightSource } from '@/shared/insights/insightSource'
import { getSourceWords } from './describeSource'
import { openSource } from './openSource'
import { type SourceOffer, useSourceOffers } from './useSourceOffers'

/**
 * Limits the rows drawn, not the matches: with 200 matching tables the heading says 200 and 60 are
 * listed. Further typing brings up the rest.
 */
const MAX_LISTED_TABLES = 60

/**
 * Mounted only while the popover is open, so each opening starts with a blank search.
 */
const SourceList = ({ onClose }: { onClose: () => void }) => {
  const offers = useSourceOffers()
  const [search, setSearch] = useState('')
  // A blank search matches every title.
  const wanted = search.trim().toLowerCase()
  const matches = ({ title }: SourceOffer) => title.toLowerCase().includes(wanted)
  // The active SQL results are left out of the filtering and stay listed whatever is typed.
  const queries = offers.queries.filter(matches)
  const tables = offers.tables.filter(matches)

  const choose = ({ source }: SourceOffer) => {
    onClose()
    openSource(source)
  }
  const leaveSearch = (event: KeyboardEvent) => {
    // Enter takes the topmost match, saved queries before tables, and only after something was
    // typed, so a stray Enter in a blank field doesn't change the source.
    const first = wanted ? (queries[0] ?? tables[0]) : undefined
    // All other keys, and Enter without a match, keep their normal effect in the field.
    if (event.key !== 'ArrowDown' && (event.key !== 'Enter' || !first)) return
    event.preventDefault()
    // Arrow down works even with a blank search. The field lies outside the roving group, so the
    // first roving element is looked up from the surrounding dialog.
    if (event.key === 'Enter' && first) choose(first)
    else event.currentTarget.closest('[role=dialog]')?.querySelector<HTMLElement>('[data-roving]')?.focus()
  }
  const drawOffer = (offer: SourceOffer) => (
    <ListRow key={offer.key} icon={offer.icon} badge={offer.detail} onClick={() => choose(offer)}>
      {offer.title}
    </ListRow>
  )
  return (
    <>
      <h2 className="sr-only">Data source</h2>
      <SearchField
        label="Filter tables, views, or saved queries…"
        value={search}
        onChange={setSearch}
        onKeyDown={leaveSearch}
        className="m-1"
      />
      <div className="grid max-h-104 grid-cols-1 gap-1 overflow-y-auto" {...roving('vertical')}>
        {offers.results.length > 0 && (
          <Section title="Active SQL Results">{offers.results.map(drawOffer)}</Section>
        )}
        {queries.length > 0 && (
          <Section title={`Saved Queries (${queries.length})`}>{queries.map(drawOffer)}</Section>
        )}
        <Section title={`Tables & Views (${tables.length})`}>
          {tables.slice(0, MAX_LISTED_TABLES).map(drawOffer)}
          {tables.length === 0 && (
            <p className="px-2.5 pb-1.5 text-muted text-sm">No matching tables or views.</p>
          )}
        </Section>
      </div>
    </>
  )
}

interface SourceMenuProps {
  source: InsightSource
  isOpen: boolean
  onOpen: (isOpen: boolean) => void
}

/** Says where the rows come from, and offers other places. */
export const SourceMenu = ({ source, isOpen, onOpen }: SourceMenuProps) => {
  // Held in state rather than a ref, because the popover needs the element as its anchor: setting
  // it causes a render, so a menu that is open from the start still appears.
  const [button, setButton] = useState<Element | null>(null)
  const close = () => onOpen(false)
  const { kind, name } = getSourceWords(source)
  return (
    <span className="flex min-w-32 max-w-72 shrink-2">
      <Button
        ref={setButton}
        menu
        icon={Database}
        aria-haspopup="dialog"
        aria-expanded={isOpen}
        onClick={() => onOpen(!isOpen)}
      >
        {/* Where both don't fit, the name takes the last line, which is the one that shows. */}
        <span className="flex h-lh min-w-0 flex-wrap content-end overflow-clip">
          {kind && <span className="pr-1">{kind}</span>}
          <TruncateMiddle>{name}</TruncateMiddle>
        </span>
      </Button>
      {isOpen && button && (
        <PopoverPanel label="Data source" anchor={button} className="flex w-88 flex-col p-1" onClose={close}>
          <SourceList onClose={close} />
        </PopoverPanel>
      )}
    </span>
  )
}
