/*
 * Draws one sample pack as a card with its status, contents, tags and the buttons to open or reset
 * it. What is opening, resetting or waiting for confirmation lives in the sample library store,
 * keyed by id, and each card picks out its own part. Reset only asks at first: the question then
 * covers the foot of the card, and its own button starts the rebuild. The new status comes back
 * through the `pack` prop once the listing has been read again.
 */
import { ArrowRight, Check, RotateCcw } from 'lucide-react'
import { useEffect, useRef } from 'react'
import { getSampleIndustryIcon } from '@/frontend/common/sampleIcons'
import { Button } from '@/frontend/ui/Button'
import { cx } from '@/frontend/ui/cx'
import { IconTile } from '@/frontend/ui/IconTile'
import { Spinner } from '@/frontend/ui/Spinner'
import { Tag } from '@/frontend/ui/Tag'
import { Truncate } from '@/frontend/ui/Truncate'
import { countOf } from '@/shared/counts'
import type { SamplePackSummary } from '@/shared/samples/samplePackSummary'
import { ZOZORUD_PACK_ID } from '@/shared/samples/zozorUdIds'
import { isCreated } from './packFilter'
import { getPackStyle, VISUAL_TAG_TONES } from './packLooks'
import { askToReset, openPack, resetPack, useSampleLibraryStore } from './sampleLibraryStore'

/**
 * Further tags are cut from the card, though the tag filter and the search still match them.
 */
const SHOWN_TAGS = 4

/**
 * Keyed by the pack's status, so a new status needs a label here. While the pack opens,
 * "Generating…" stands in its place.
 */
const OPEN_LABELS = { active: 'Return to Workspace', created: 'Open', ready: 'Launch' }

/**
 * Board and sheet are flags rather than counts, so each adds a fixed "1 board" or "1 sheet", or
 * nothing at all.
 */
const describeContents = (pack: SamplePackSummary) =>
  [
    countOf(pack.tableCount, 'table'),
    countOf(pack.queryCount, 'query', 'queries'),
    countOf(pack.insightCount, 'insight'),
    ...(pack.hasDashboard ? ['1 board'] : []),
    ...(pack.hasWorksheet ? ['1 sheet'] : []),
  ].join(' · ')

/**
 * The status goes before `featured`: a featured pack loses its Featured tag once it is created or
 * active.
 */
const StatusTag = ({ pack: { status, featured } }: { pack: SamplePackSummary }) => {
  if (status === 'active')
    return (
      <Tag tone="mint" icon={Check}>
        Active
      </Tag>
    )
  if (status === 'created') return <Tag tone="sky">Created</Tag>
  return featured ? <Tag tone="warm">Featured</Tag> : <Tag>Ready</Tag>
}

/** Lies over the foot of its card, so that the grid keeps still. */
const ResetQuestion = ({ packId, isResetting }: { packId: string; isResetting: boolean }) => (
  <div
    role="alert"
    className="absolute inset-x-0 top-14.5 bottom-0 flex flex-col justify-between border-amber-fg/20 border-t bg-amber p-3.5 pt-3 transition-opacity starting:opacity-0"
  >
    <p className="text-pretty text-sm text-strong">
      Rebuild factory SQLite data & sample artifacts? Custom items you created are kept.{' '}
      <strong className="font-semibold">
        Your changes to its own queries, charts and worksheets are lost
        {packId !== ZOZORUD_PACK_ID && ', as are tables and rows you added'}.
      </strong>
    </p>
    <div className="flex justify-end gap-2">
      <Button autoFocus disabled={isResetting} onClick={() => askToReset(null)}>
        Cancel
      </Button>
      <Button variant="danger" icon={RotateCcw} busy={isResetting} onClick={() => void resetPack(packId)}>
        {isResetting ? 'Resetting…' : 'Reset Sample'}
      </Button>
    </div>
  </div>
)

export const PackCard = ({ pack }: { pack: SamplePackSummary }) => {
  const { id, name, status } = pack
  // Comparing inside the selector gives a boolean, so a card renders again only when its own
  // answer changes, not on each new `openingId`.
  const isOpening = useSampleLibraryStore(({ openingId }) => openingId === id)
  // A list, because resets of several packs may run at the same time.
  const isResetting = useSampleLibraryStore(({ resettingIds }) => resettingIds.includes(id))
  const isAsking = useSampleLibraryStore(({ confirmResetId }) => confirmResetId === id)
  // Opening is exclusive across the library: while pack A opens or resets, the open button of pack
  // B is disabled too. The Reset button looks only at its own pack.
  const isAnyBusy = useSampleLibraryStore(
    ({ openingId, resettingIds }) => openingId !== null || resettingIds.length > 0,
  )
  const Icon = getSampleIndustryIcon(pack.iconKey)
  // `watermark` is a text colour class; the gradient behind the card picks it up as the current
  // colour.
  const { badge, watermark } = getPackStyle(pack)

  const resetButton = useRef<HTMLButtonElement>(null)
  // The work is in the cleanup, which runs when `isAsking` turns false or the card unmounts. By
  // then the footer is no longer inert. After a finished reset, `resetPack` has cleared the busy
  // mark in the same update as the question, so the Reset button can take the focus again.
  useEffect(() => {
    if (!isAsking) return
    // The question takes the focus with it when it goes.
    return () => {
      // Focus falls to the body when the focused element is removed. If it is anywhere else, the
      // user has moved on and it is left alone.
      if (document.activeElement === document.body) resetButton.current?.focus()
    }
  }, [isAsking])

  // `relative` makes the card the frame for the question, and `isolate` keeps the watermark with
  // its negative z-index above the card's own background. The footer turns inert while the
  // question covers it, so its hidden buttons can't be reached by keyboard.
  return (
    <article
      aria-label={name}
      aria-busy={isOpening || isResetting}
      className={cx(
        'group relative isolate flex min-w-0 flex-col gap-2.5 overflow-clip rounded-xl border bg-surface p-3.5 shadow-low transition-[border-color,box-shadow] hover:shadow-card',
        status === 'active' ? 'border-accent ring-1 ring-accent' : 'border-line hover:border-hairline',
      )}
    >
      <span
        className={cx(
          'pointer-events-none absolute inset-0 -z-1 bg-radial-[at_100%_100%] from-current/7 to-60% to-transparent',
          watermark,
        )}
      >
        <Icon className="absolute -right-4 -bottom-5 size-32 -rotate-12 opacity-[0.065] transition-opacity group-hover:opacity-12" />
      </span>
      <header className="flex items-center gap-2.5">
        <IconTile icon={Icon} tone={badge} size="large" />
        <div className="min-w-0 flex-1">
          <h3 className="flex items-center justify-between gap-2 font-semibold">
            <Truncate>{name}</Truncate>
            <StatusTag pack={pack} />
          </h3>
          <Truncate className="text-muted text-sm">{pack.industry}</Truncate>
        </div>
      </header>
      <p title={pack.description} className="line-clamp-2 h-8 text-secondary text-sm">
        {pack.tagline}
      </p>
      <p title={`Tables: ${pack.tableNames.join(', ')}`} className="truncate text-muted text-xs tabular-nums">
        {describeContents(pack)}
      </p>
      <div className="flex gap-1">
        {pack.visualTags.slice(0, SHOWN_TAGS).map((tag) => (
          <Tag key={tag} tone={VISUAL_TAG_TONES[tag]}>
            {tag}
          </Tag>
        ))}
      </div>
      <footer inert={isAsking} className="mt-0.5 flex items-center justify-between gap-2">
        {isCreated(pack) ? (
          <Button
            ref={resetButton}
            variant="muted"
            size="small"
            icon={RotateCcw}
            title="Reset sample database & factory artifacts"
            className="-ml-2"
            disabled={isOpening || isResetting}
            onClick={() => askToReset(id)}
          >
            Reset
          </Button>
        ) : (
          <span className="text-muted text-xs">SQLite · On-demand</span>
        )}
        <Button
          variant={status === 'active' ? 'standard' : 'primary'}
          icon={isOpening ? Spinner : undefined}
          busy={isOpening}
          disabled={isAnyBusy && !isOpening}
          onClick={() => openPack(pack)}
        >
          <span className="flex items-center gap-1.5">
            {isOpening ? 'Generating…' : OPEN_LABELS[status]}
            {!isOpening && status !== 'active' && <ArrowRight />}
          </span>
        </Button>
      </footer>
      {isAsking && <ResetQuestion packId={id} isResetting={isResetting} />}
    </article>
  )
}
