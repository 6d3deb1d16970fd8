import type { PointerEvent } from 'react'
import { clamp } from '@/shared/clamp'
import { once } from '@/shared/once'
import { cx } from './cx'
import { Truncate } from './Truncate'

/** Names that begin alike differ at their end: whole words stay there, about a third of a name, within these limits. */
const LEAST_TAIL = 4
const MOST_TAIL = 10
const LEAST_HEAD = 3
/** A shorter name is rarely cut, and loses its end then: it takes fewer elements, and lists hold many of them. */
const LEAST_LENGTH = 14
/** A longer last word is cut. A match of the search stays too, if it begins within this many letters of the end. */
const LONGEST_TAIL = 18

/** "Geo Chart", "geo_chart", "geoChart" */
const WORD_START = /(?<=[\s\p{P}\p{S}])[\p{L}\p{N}]|(?<=\s)\(|(?<=\p{Ll})\p{Lu}/gu

const FOUND = 'bg-transparent font-semibold text-accent'

/** A letter with its accents and a joined emoji are never taken apart. */
const getLetters = once(() => new Intl.Segmenter())

const ONLY_SINGLE_CHARACTERS = /^[ -\u024F]*$/

const findTail = (name: string): number => {
  const at = name.length - clamp(Math.round(name.length / 3), LEAST_TAIL, MOST_TAIL)
  const from = Math.max(0, name.length - LONGEST_TAIL)
  const words = Array.from(name.slice(from).matchAll(WORD_START), ({ index }) => from + index)
  const word = words.find((start) => start >= at) ?? words.at(-1)
  if (word !== undefined) return word
  // The segmenter is slow, and lists hold thousands of names.
  return ONLY_SINGLE_CHARACTERS.test(name) ? at : (getLetters().segment(name).containing(at)?.index ?? 0)
}

/** The text before, between and after two positions. Negative positions count as the start. */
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

/** At an edge of its own box, a plain space would take no room: "Fleet Scorecard" would read "FleetScorecard". */
const keepEdgeSpaces = (text: string): string => text.replace(/^\s|\s$/g, '\u00A0')

/** Text drawn by the style sheet, so that it is neither read out nor copied. */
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
  /** Not for text that users want to select: the short form can't be selected. */
  children: string
  /** What was searched for: it stands out. */
  found?: string
  className?: string
}

/**
 * A name that loses its middle when room is short. The tooltip then shows the whole name.
 *
 * The short form is drawn first and takes no room of its own. Where the whole name doesn't fit beside it, the
 * name wraps to a second line, where it is out of sight but still read out, and the short form gets the
 * first.
 */
export const TruncateMiddle = ({ children: name, found = '', className }: TruncateMiddleProps) => {
  const at = name.toLowerCase().indexOf(found.toLowerCase())
  const [start, end] = at < 0 ? [0, 0] : [at, at + found.length]
  const whole = <Marked parts={cutAt(name, start, end)} />
  const ownTail = findTail(name)
  const isFoundNearEnd = start >= LEAST_HEAD && name.length - start <= LONGEST_TAIL
  const tail = isFoundNearEnd ? Math.min(start, ownTail) : ownTail
  if (name.length < LEAST_LENGTH || tail < LEAST_HEAD)
    return <Truncate className={className}>{whole}</Truncate>
  return (
    <span
      dir="auto"
      className={cx('flex h-lh min-w-0 flex-wrap overflow-clip whitespace-nowrap text-left', className)}
      onPointerMove={showWhole}
    >
      <span aria-hidden className="flex w-0 grow overflow-clip">
        <span className="min-w-[2em] shrink-9999 truncate">
          <Drawn parts={cutAt(keepEdgeSpaces(name.slice(0, tail)), start, end)} />
        </span>
        <span className="flex min-w-0 justify-end overflow-clip">
          <span>
            <Drawn parts={cutAt(keepEdgeSpaces(name.slice(tail)), start - tail, end - tail)} />
          </span>
        </span>
      </span>
      <span className="grow-9999">{whole}</span>
    </span>
  )
}
