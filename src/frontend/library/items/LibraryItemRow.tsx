/*
 * Draws one library item as a compact line, with its controls on the left, its name and badges in
 * the middle, and figures, buttons and the menu on the right. The item comes in through the props,
 * while the user's capabilities come from `useControls`. The item's `kind` decides which figures
 * and badges appear, and `listItemCommands` decides which buttons do. The row keeps no state of
 * its own: clicks leave through the spread gestures, the small controls or a command's `run`. Less
 * important parts disappear as the container gets narrower, so that the name keeps its room.
 */
import { memo, type ReactNode } from 'react'
import { VisualBadge } from '@/frontend/insights/VisualBadge'
import { GroupChip } from '@/frontend/library/groups/GroupMarks'
import { useControls } from '@/frontend/library/list/controls'
import type { ItemOf, LibraryItem } from '@/frontend/library/pipeline/libraryItem'
import { getItemLabel, getItemName, getItemRecord } from '@/frontend/state/items/explorerItem'
import { Button } from '@/frontend/ui/Button'
import { cx } from '@/frontend/ui/cx'
import { GivesWay } from '@/frontend/ui/GivesWay'
import { IconTile } from '@/frontend/ui/IconTile'
import { Tag } from '@/frontend/ui/Tag'
import { Truncate } from '@/frontend/ui/Truncate'
import { TruncateMiddle } from '@/frontend/ui/TruncateMiddle'
import { countOf } from '@/shared/counts'
import { listItemCommands } from './itemCommands'
import { formatLibraryCount, formatLibraryRelativeTime, getSizeShare } from './itemFigures'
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

/**
 * The fixed width keeps ages in one column from row to row. A time that can't be read gives an
 * empty text, but the span still takes up its room.
 */
const Age = ({ updatedAt }: { updatedAt: string }) => (
  <span className="w-16 text-right text-muted">{formatLibraryRelativeTime(updatedAt)}</span>
)

/** In columns of fixed widths, so that they line up from row to row. */
const TableFacts = ({ item: { table, maxRowCount } }: { item: ItemOf<'table'> }) => {
  // An unknown estimate shows a dash and an empty bar, because `getSizeShare` returns 0 for
  // `undefined`. A known count gets at least 4%: with a `maxRowCount` of 200, 50 rows fill 25% of
  // the bar, while 2 rows would be 1% and are raised to 4%.
  const rows = table.rowCountEstimate
  return (
    <>
      <span className="text-secondary">{rows === undefined ? '—' : `${formatLibraryCount(rows)} rows`}</span>
      <span className="h-1 w-12 overflow-hidden rounded-full bg-rail">
        <span
          className="block h-full rounded-full bg-accent"
          style={{ width: `${getSizeShare(rows, maxRowCount)}%` }}
        />
      </span>
      <span className="w-13 text-right text-muted">{table.columns.length} cols</span>
      <span className="ml-1 flex w-18 gap-1">
        <KeyTags table={table} />
      </span>
    </>
  )
}

/**
 * Picks the figures by kind. A kind or item with nothing to show gives `null` or `undefined`,
 * which React leaves out, so the caller needs no check.
 */
const factsOf = (item: LibraryItem): ReactNode => {
  switch (item.kind) {
    case 'table':
      return <TableFacts item={item} />
    case 'view':
      return (
        <>
          <span className="text-muted">{item.view.columns.length} cols</span>
          <Tag tone="warm">VIEW</Tag>
        </>
      )
    case 'procedure':
      return <Tag writing="words">{item.intentLabel}</Tag>
    // A function with a `returnKind` other than `table` is labelled as scalar, and one without a
    // `returnKind` gets no tag.
    case 'function':
      return (
        item.returnKind && <Tag tone="sky">{item.returnKind === 'table' ? 'Table-Valued' : 'Scalar'}</Tag>
      )
    case 'trigger':
      return <TriggerTags item={item} />
    case 'savedQuery':
      return (
        <>
          <SafetyTag item={item} destructiveLabel="Destructive" />
          <Age updatedAt={item.query.updatedAt} />
        </>
      )
    // The label is held to 22% of the container's width, so a long source name is cut instead of
    // pushing the item's own name aside.
    case 'insight':
      return (
        <>
          <Truncate className="max-w-[22cqw] text-secondary">{item.sourceLabel}</Truncate>
          <Age updatedAt={item.insight.updatedAt} />
        </>
      )
    case 'worksheet':
      return (
        <>
          <span className="text-secondary">
            {countOf(item.worksheet.sheetCount, 'sheet')} · {countOf(item.worksheet.formulaCount, 'formula')}
          </span>
          <Age updatedAt={item.worksheet.updatedAt} />
        </>
      )
    case 'localFile':
      return null
  }
}

/**
 * `memo` compares the props shallowly, so an item changed in place would not be redrawn; a change
 * has to arrive as a new object.
 */
export const LibraryItemRow = memo((inputs: LibraryItemViewInputs) => {
  const { item, isSelected, assignedGroup } = inputs
  // Commands without a `row` name belong to other places and drop out here. An insight keeps just
  // "Open" of its three. The order is kept, since the first button is drawn as the lead and those
  // from the third on are hidden in narrow containers.
  const commands = listItemCommands(item, useControls().capabilities).filter(({ row }) => row)
  const record = getItemRecord(item)
  // The dot is part of the prefix, so a record without a schema shows its bare name with no stray
  // dot. A schema `sales` becomes `sales.`, which also goes in front of the name in the heading's
  // `aria-label`.
  const schema = 'fullName' in record && record.schema ? `${record.schema}.` : ''
  return (
    <article
      {...useItemGestures(item)}
      className={cx(
        'group/item flex h-10 items-center gap-2 px-2',
        isSelected ? 'bg-range/12' : 'hover:bg-subtle',
      )}
    >
      <div className="flex">
        <SelectBox {...inputs} />
        <StarButton {...inputs} />
      </div>
      <IconTile {...getItemSign(item)} size="small" />
      <div className="flex min-w-0 flex-1 items-center gap-2">
        <h3
          title={getItemLabel(item)}
          aria-label={schema + getItemName(item)}
          className="flex min-w-0 items-center font-medium"
        >
          {schema && <GivesWay className="font-mono font-normal text-muted text-sm">{schema}</GivesWay>}
          <TruncateMiddle>{getItemName(item)}</TruncateMiddle>
        </h3>
        {item.kind === 'insight' && <VisualBadge visualType={item.insight.visualType} />}
        {item.kind === 'savedQuery' && <QueryModeTag item={item} />}
        {item.kind === 'worksheet' && item.worksheet.isDraft && <Tag tone="amber">Draft</Tag>}
        {assignedGroup && <GroupChip group={assignedGroup} className="@max-3xl:hidden shrink-0" />}
      </div>
      <div className="mr-2 flex @max-[640px]:hidden items-center gap-2 whitespace-nowrap text-sm tabular-nums">
        {factsOf(item)}
      </div>
      {/* Keeps the room of the run button for queries that can't be run from here. */}
      <div className={cx('flex gap-1', item.kind === 'savedQuery' && 'min-w-23')}>
        {commands.map(({ row, run }, at) => (
          <Button
            key={row}
            size="small"
            variant={at === 0 ? 'lead' : 'muted'}
            className={cx(at > 1 && '@max-4xl:hidden')}
            data-once
            onClick={run}
          >
            {row}
          </Button>
        ))}
      </div>
      <MoreButton item={item} />
    </article>
  )
})
