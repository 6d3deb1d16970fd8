/*
 * Draws an answer's text in two passes. `readBlocks` splits it into paragraphs, headings, lists,
 * tables and code, and `Block` picks the element for each; `readSpans` then finds emphasis and
 * code within a piece of text. The text reaches the page as React children, which React escapes,
 * so a tag in an answer appears as plain characters.
 */
import { useMemo } from 'react'
import { cx } from '@/frontend/ui/cx'
import { type AnswerBlock, readBlocks, readSpans } from './answerBlocks'

const CODE = 'rounded-sm bg-track px-1 py-px font-mono text-[0.92em]'

/**
 * Calls itself for the inside of bold and italic text, so emphasis can be nested. The inside of
 * code is drawn as it is.
 */
const Spans = ({ text }: { text: string }) =>
  readSpans(text).map(({ at, kind, text }) => {
    if (kind === 'text') return text
    if (kind === 'code')
      return (
        <code key={at} className={CODE}>
          {text}
        </code>
      )
    const Emphasis = kind === 'bold' ? 'strong' : 'em'
    return (
      <Emphasis key={at} className={cx(kind === 'bold' && 'font-semibold')}>
        <Spans text={text} />
      </Emphasis>
    )
  })

/**
 * The headers set the number of columns: under three headers, a row of two cells gets an empty
 * third, and a fourth cell isn't drawn.
 */
const Table = ({ headers, isRight, rows }: Extract<AnswerBlock, { kind: 'table' }>) => {
  // Shared by header and body, so that a column's title lines up with its values.
  const cellLook = (column: number) => cx('px-2 py-1 align-top', isRight[column] && 'text-right tabular-nums')
  return (
    <div className="overflow-x-auto rounded-md border border-line [overflow-wrap:normal]">
      <table className="w-full text-left text-sm">
        <thead className="bg-track">
          <tr>
            {headers.map((text, column) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: the columns keep their places
              <th key={column} className={cx('font-semibold', cellLook(column))}>
                <Spans text={text} />
              </th>
            ))}
          </tr>
        </thead>
        <tbody className="divide-y divide-line">
          {rows.map(({ line, cells }) => (
            <tr key={line}>
              {headers.map((_, column) => (
                // biome-ignore lint/suspicious/noArrayIndexKey: the columns keep their places
                <td key={column} className={cellLook(column)}>
                  <Spans text={cells[column] ?? ''} />
                </td>
              ))}
            </tr>
          ))}
        </tbody>
      </table>
    </div>
  )
}

/**
 * Code blocks bypass `Spans`, or asterisks in SQL could be taken for emphasis.
 */
const Block = ({ block }: { block: AnswerBlock }) => {
  if (block.kind === 'code')
    return <pre className="overflow-x-auto rounded-md bg-track p-2 font-mono text-xs">{block.text}</pre>
  if (block.kind === 'table') return <Table {...block} />
  // Headings and paragraphs share one element and differ in weight alone, so an answer adds no
  // headings to the page's outline.
  if (block.kind !== 'list') {
    return (
      <p className={cx('whitespace-pre-wrap', block.kind === 'heading' && 'font-semibold')}>
        <Spans text={block.text} />
      </p>
    )
  }
  // The marker is drawn as text from the block, and the indent follows the depth: 2 gives 2rem.
  const List = block.isOrdered ? 'ol' : 'ul'
  return (
    <List className="grid gap-1">
      {block.items.map(({ line, marker, depth, text }) => (
        <li key={line} className="flex gap-1.5" style={{ marginLeft: `${depth}rem` }}>
          <span className="shrink-0 text-secondary tabular-nums">{marker}</span>
          <span className="min-w-0 whitespace-pre-wrap">
            <Spans text={text} />
          </span>
        </li>
      ))}
    </List>
  )
}

/** What a model says is untrusted: of its Markdown only emphasis, headings, lists, tables and code are drawn, and no markup. */
export const AnswerText = ({ text }: { text: string }) => {
  // Kept until the text changes, so a new render of the conversation doesn't parse old answers
  // again.
  const blocks = useMemo(() => readBlocks(text), [text])
  return (
    <div className="grid select-text gap-2 [overflow-wrap:anywhere]">
      {blocks.map((block) => (
        <Block key={block.line} block={block} />
      ))}
    </div>
  )
}
