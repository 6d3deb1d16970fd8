/*
 * Draws one library item as a card: sign, name and tags on top, a body that depends on the kind,
 * and a footer of commands. The item's kind steers everything, with tagsOf and bodyOf choosing the
 * content and listItemCommands the buttons. Schema objects show their tags where other items have
 * a body, and put the schema above the name. Selection, star and menu controls come from itemParts
 * and work on the same inputs as the card.
 */
import { Table2 } from 'lucide-react'
import { memo, type ReactNode } from 'react'
import { getInsightVisualBadge } from '@/frontend/insights/insightVisuals'
import { VisualBadge } from '@/frontend/insights/VisualBadge'
import { GroupChip } from '@/frontend/library/groups/GroupMarks'
import { useControls } from '@/frontend/library/list/controls'
import type { ItemOf, LibraryItem } from '@/frontend/library/pipeline/libraryItem'
import { getItemLabel, getItemName, getItemRecord } from '@/frontend/state/items/explorerItem'
import { Button } from '@/frontend/ui/Button'
import { cx } from '@/frontend/ui/cx'
import { IconTile } from '@/frontend/ui/IconTile'
import { Tag } from '@/frontend/ui/Tag'
import { Truncate } from '@/frontend/ui/Truncate'
import { TruncateMiddle } from '@/frontend/ui/TruncateMiddle'
import { countOf } from '@/shared/counts'
import { describeMetrics } from '@/shared/insights/source/hasOwnRows'
import { tableOfItem } from './itemActions'
import { listItemCommands } from './itemCommands'
import { formatLibraryCount, formatLibraryRelativeTime } from './itemFigures'
import {
  getItemSign,
  KeyTags,
  type LibraryItemViewInputs,
  MoreButton,
  QueryModeTag,
  SafetyTag,
  SelectBox,
  StarButton,
  TriggerTags,
  useItemGestures,
} from './itemParts'

const FUNCTION_LABELS = { table: 'TABLE FN', scalar: 'SCALAR FN' }

/**
 * The switch has a branch for each kind and no default, so a new kind needs its own branch here or
 * its card has no tags.
 */
const tagsOf = (item: LibraryItem): ReactNode => {
  switch (item.kind) {
    case 'insight':
      return <VisualBadge visualType={item.insight.visualType} />
    case 'savedQuery':
      return (
        <>
          <QueryModeTag item={item} />
          <SafetyTag item={item} destructiveLabel="Destructive · Guardrail" />
        </>
      )
    case 'worksheet':
      return (
        <>
          <Tag tone="mint">{countOf(item.worksheet.sheetCount, 'Sheet')}</Tag>
          {item.worksheet.isDraft && <Tag tone="amber">Draft</Tag>}
        </>
      )
    case 'table':
    case 'view': {
      const table = tableOfItem(item)
      // Views never show a row count. The test below is for undefined, so a table estimated at 0
      // rows still gets its tag.
      const rows = item.kind === 'table' ? table.rowCountEstimate : undefined
      return (
        <>
          {rows !== undefined && <Tag writing="words">{formatLibraryCount(rows)} rows</Tag>}
          <Tag writing="words">{table.columns.length} cols</Tag>
          {item.kind === 'view' && <Tag tone="warm">VIEW</Tag>}
          <KeyTags table={table} />
        </>
      )
    }
    case 'procedure':
      return <Tag tone="sky">PROC</Tag>
    case 'function':
      // A function whose return kind is unknown gets the short label.
      return <Tag tone="sky">{item.returnKind ? FUNCTION_LABELS[item.returnKind] : 'FUNC'}</Tag>
    case 'trigger':
      return (
        <>
          <Tag tone="sky">TRIGGER</Tag>
          <TriggerTags item={item} />
        </>
      )
    case 'localFile':
      return <span className="font-medium text-muted text-xs uppercase">{item.fileConn.type}</span>
  }
}

/** A fact that is cut short to leave room for the time of the last change. */
const Summary = ({ updatedAt, children }: { updatedAt: string; children: ReactNode }) => {
  // When no age comes back, the separator and the word Updated go as well.
  const age = formatLibraryRelativeTime(updatedAt)
  return (
    <p className="flex gap-1 text-secondary text-sm">
      <Truncate>{children}</Truncate>
      {age && <span className="shrink-0 text-muted">· Updated {age}</span>}
    </p>
  )
}

/** More than two lines of a card can show, and less than a script of megabytes. */
const PREVIEW_LENGTH = 4000

/**
 * The preview trims before it cuts, so that blank lines at the start don't use up the two visible
 * lines; SQL of nothing but white space shows the placeholder. The tooltip cuts the untrimmed
 * text. Table names serve as keys, so referencedTables must not repeat one.
 */
const QueryBody = ({ item: { query, referencedTables } }: { item: ItemOf<'savedQuery'> }) => (
  <>
    <div
      title={query.sql.slice(0, PREVIEW_LENGTH)}
      className="rounded-md border border-line bg-subtle px-2 py-1.5"
    >
      <code className="wrap-anywhere line-clamp-2 h-8 font-mono text-secondary text-xs">
        {query.sql.trim().slice(0, PREVIEW_LENGTH) || '-- Empty query'}
      </code>
    </div>
    {referencedTables.length > 0 && (
      <div className="flex flex-wrap gap-1">
        {referencedTables.map((name) => (
          <Tag key={name} icon={Table2} writing="code">
            {name}
          </Tag>
        ))}
      </div>
    )}
  </>
)

const describeInsight = ({ insight, sourceLabel }: ItemOf<'insight'>): string => {
  // A dashboard without tiles counts as 0 linked visuals.
  const { visualType, tiles = [] } = insight
  if (visualType === 'dashboard') return countOf(tiles.length, 'linked visual')
  // The metrics stand in when there is no source to name.
  return sourceLabel ? `From ${sourceLabel}` : describeMetrics(insight)
}

const bodyOf = (item: LibraryItem): ReactNode => {
  if (item.kind === 'savedQuery') return <QueryBody item={item} />
  if (item.kind === 'insight') {
    return <Summary updatedAt={item.insight.updatedAt}>{describeInsight(item)}</Summary>
  }
  // Kinds without a body end here. The card doesn't call this for schema objects, so in practice
  // that means local files.
  if (item.kind !== 'worksheet') return null
  const { sourceLabel, sourceRowCount, formulaCount, updatedAt } = item.worksheet
  // An unknown row count leaves the part out, while 0 is still written. It shows just when the
  // workbook has a source label, since it follows that label.
  const rows = sourceRowCount === undefined ? '' : ` · ${formatLibraryCount(sourceRowCount)} rows`
  return (
    <div className="flex flex-col gap-0.5">
      <Truncate className="text-secondary text-sm">
        {sourceLabel ? `From ${sourceLabel}${rows}` : 'Blank modeling workbook'}
      </Truncate>
      <Summary updatedAt={updatedAt}>{countOf(formulaCount, 'formula')}</Summary>
    </div>
  )
}

/** An insight's own picture, large and faint in the corner, in a wash of its colour. */
const Watermark = ({ item, hasWash }: { item: ItemOf<'insight'>; hasWash: boolean }) => {
  // Renamed because JSX treats a lower-case tag as an HTML element.
  const { icon: Icon } = getItemSign(item)
  // Both the icon and the wash take their colour from this style; without a badge they inherit the
  // text colour. The negative z-index puts the picture behind the card's content, and the isolate
  // class on the parent keeps it from slipping behind the card itself. Pointer events are off so
  // that it never catches a click.
  return (
    <span
      style={{ color: getInsightVisualBadge(item.insight.visualType)?.fg }}
      className={cx(
        'pointer-events-none absolute inset-0 -z-10 overflow-hidden',
        hasWash && 'bg-radial-[at_100%_100%] from-current/8 to-60% to-transparent',
      )}
    >
      <Icon className="absolute right-1 -bottom-3 size-16 -rotate-8 opacity-8 transition duration-200 group-hover/item:scale-110 group-hover/item:opacity-14" />
    </span>
  )
}

/**
 * Through memo the card skips a render when its inputs are shallowly equal, so the parent has to
 * pass stable objects and callbacks for this to help. Changes from useControls still reach it.
 */
export const LibraryItemCard = memo((inputs: LibraryItemViewInputs) => {
  const { item, isSelected, assignedGroup } = inputs
  // The order of the commands matters: the first becomes the lead button, and the rest follow as
  // smaller ones keyed by their card label, so those labels must differ. With no commands, main is
  // undefined and the footer stays empty.
  const [main, ...others] = listItemCommands(item, useControls().capabilities)
  const record = getItemRecord(item)
  // Tells schema objects from the rest by their record, and lets TypeScript know that the record
  // has a schema.
  const isSchemaObject = 'fullName' in record
  // Built once and placed in one of two spots: under the name, or in the body's place for schema
  // objects.
  const tags = (
    <div className="mt-0.5 flex flex-wrap items-center gap-1">
      {tagsOf(item)}
      {assignedGroup && <GroupChip group={assignedGroup} />}
    </div>
  )
  // The wash is dropped while the card is selected, leaving the accent background to show the
  // selection. Saved queries have no icon tile, which gives their name the full width. The lead
  // button's automatic margin pushes the other commands to the right edge; for a local file it
  // sits on the left side instead, so the lead button moves right along with them.
  return (
    <article
      {...useItemGestures(item)}
      className={cx(
        'group/item flex min-w-0 flex-col overflow-hidden rounded-xl border transition-[border-color,box-shadow]',
        isSelected
          ? 'border-accent bg-range/8 ring-1 ring-accent'
          : 'border-hairline/70 bg-surface shadow-low hover:border-accent/60 hover:shadow-card',
      )}
    >
      <div className="relative isolate flex flex-1 flex-col gap-2 p-3">
        {item.kind === 'insight' && <Watermark item={item} hasWash={!isSelected} />}
        <header className="flex items-start gap-2.5">
          {item.kind !== 'savedQuery' && <IconTile {...getItemSign(item)} size="large" />}
          <div className="-mt-px min-w-0 flex-1">
            {isSchemaObject && (
              <Truncate className="h-4 font-mono text-muted text-xs">{record.schema}</Truncate>
            )}
            <h3 title={getItemLabel(item)} className="font-semibold">
              <TruncateMiddle>{getItemName(item)}</TruncateMiddle>
            </h3>
            {!isSchemaObject && tags}
          </div>
          <div className="-mt-0.5 -mr-1 flex">
            <SelectBox {...inputs} />
            <StarButton {...inputs} />
            <MoreButton item={item} />
          </div>
        </header>
        {isSchemaObject ? tags : bodyOf(item)}
      </div>
      <footer className="flex items-center gap-0.5 border-line border-t py-2 pr-2 pl-3">
        {main && (
          <Button
            size="small"
            variant="lead"
            className={item.kind === 'localFile' ? 'ml-auto' : 'mr-auto'}
            data-once
            onClick={main.run}
          >
            {main.card}
          </Button>
        )}
        {others.map(({ card, icon, tooltip, isWarning, run }) => (
          <Button
            key={card}
            size="small"
            variant={isWarning ? 'discard' : 'muted'}
            icon={icon}
            title={tooltip}
            data-once
            onClick={run}
          >
            {card}
          </Button>
        ))}
      </footer>
    </article>
  )
})
