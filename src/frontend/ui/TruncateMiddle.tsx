import type { PointerEvent } from 'react'
import { cx } from './cx'
import { Truncate } from './Truncate'

/** Names that begin alike differ at their end: so much of it stays. */
const TAIL = /.{10}$/su
const LEAST_HEAD = 3

const FOUND = 'bg-transparent font-semibold text-accent'

/** What lies before, between and behind two places, which may lie outside. */
const cutAt = (text: string, start: number, end: number) => {
  const [from, to] = [Math.max(0, start), Math.max(0, end)]
  return [text.slice(0, from), text.slice(from, to), text.slice(to)] as const
}

const Marked = ({ parts: [before, found, after] }: { parts: readonly [string, string, string] }) => (
  <>
    {before}
    {found && <mark className={FOUND}>{found}</mark>}
    {after}
  </>
)

/** Letters that are neither read out nor copied. */
const Drawn = ({ parts }: { parts: readonly string[] }) =>
  parts.map((text, at) => (
    <span
      // biome-ignore lint/suspicious/noArrayIndexKey: always the same three
      key={at}
      data-text={text}
      className={cx('before:content-[attr(data-text)]', at === 1 && FOUND)}
    />
  ))

const showWhole = ({ currentTarget: line }: PointerEvent<HTMLElement>) => {
  if (line.scrollHeight > line.clientHeight) line.title = line.textContent
  else line.removeAttribute('title')
}

interface TruncateMiddleProps {
  children: string
  /** What was searched for: it stands out. */
  found?: string | undefined
  className?: string
}

/**
 * A name that loses its middle where room is short, and then tells the whole of it to a resting pointer.
 *
 * The short form is drawn first and takes no room of its own. Where the whole name doesn't fit beside it, the name
 * wraps to a second line, out of sight but still read out and copied, and the short form gets the first.
 */
export const TruncateMiddle = ({ children: name, found, className }: TruncateMiddleProps) => {
  const at = found ? name.toLowerCase().indexOf(found.toLowerCase()) : -1
  const [start, end] = at < 0 ? [name.length, name.length] : [at, at + (found?.length ?? 0)]
  const whole = <Marked parts={cutAt(name, start, end)} />
  const tail = name.search(TAIL)
  if (tail < LEAST_HEAD) return <Truncate className={className}>{whole}</Truncate>
  return (
    <span
      className={cx('flex h-lh min-w-0 flex-wrap overflow-clip whitespace-pre', className)}
      onPointerEnter={showWhole}
    >
      <span aria-hidden className="flex w-0 grow overflow-clip">
        <span className="min-w-[2em] truncate">
          <Drawn parts={cutAt(name.slice(0, tail), start, end)} />
        </span>
        <span>
          <Drawn parts={cutAt(name.slice(tail), start - tail, end - tail)} />
        </span>
      </span>
      <span className="grow-9999">{whole}</span>
    </span>
  )
}
