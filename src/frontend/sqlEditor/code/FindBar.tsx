/*
 * Draws the search panel of a CodeMirror view without any state of its own. The query is read from
 * the editor's state at each render, and every change to a field or switch is dispatched back as a
 * whole new query, so the bar shows it only once it is rendered again. Moving, replacing and
 * closing are CodeMirror's own commands on the same view, and the count of matches is worked out
 * anew from the query and the main selection.
 */
import {
  closeSearchPanel,
  findNext,
  findPrevious,
  getSearchQuery,
  replaceAll,
  replaceNext,
  SearchQuery,
  setSearchQuery,
} from '@codemirror/search'
import type { EditorState } from '@codemirror/state'
import { type EditorView, runScopeHandlers } from '@codemirror/view'
import { ArrowDown, ArrowUp, CaseSensitive, Regex, WholeWord, X } from 'lucide-react'
import type { KeyboardEvent } from 'react'
import { Button } from '@/frontend/ui/Button'
import { IconButton } from '@/frontend/ui/IconButton'
import { TextField } from '@/frontend/ui/TextField'
import { plural } from '@/shared/counts'

/** So many are counted: nobody goes through more one by one. */
const MOST = 999

/** "3 of 17", while the selection is a match; else "17 matches". */
const describeMatches = (query: SearchQuery, state: EditorState): string => {
  // A query is not valid while its search is empty or its regular expression is broken, and there
  // is nothing to walk through then.
  if (!query.valid) return ''
  const { from, to } = state.selection.main
  let count = 0
  let place = 0
  // getCursor is typed as a plain iterator, which for...of does not take, so an object that hands
  // it out is put around it.
  for (const match of { [Symbol.iterator]: () => query.getCursor(state) }) {
    count += 1
    if (match.from === from && match.to === to) place = count
    // The 1000th match is enough to know that the total reads "999+", so a long text is not
    // searched to its end. A selected match beyond it gets no place, and the total stands alone.
    if (count > MOST) break
  }
  const total = count > MOST ? `${MOST}+` : String(count)
  if (count === 0) return 'No matches'
  return place > 0 ? `${place} of ${total}` : `${total} ${plural(count, 'match', 'matches')}`
}

/**
 * Each option is also the name of a SearchQuery field, by which a button reads its state and flips
 * it.
 */
const switches = [
  { option: 'caseSensitive', icon: CaseSensitive, label: 'Match case' },
  { option: 'wholeWord', icon: WholeWord, label: 'Whole words' },
  { option: 'regexp', icon: Regex, label: 'Regular expression' },
] as const

/** Finds and replaces in the text below it. */
export const FindBar = ({ view }: { view: EditorView }) => {
  const query = getSearchQuery(view.state)
  const { search, caseSensitive, regexp, wholeWord, replace } = query
  const change = (part: Partial<ConstructorParameters<typeof SearchQuery>[0]>) => {
    // The query is replaced, not altered: the present settings are copied and `part` comes last so
    // that it wins. With `literal`, a typed \n is searched for as those two characters, not as a
    // line break.
    const next = new SearchQuery({
      search,
      caseSensitive,
      regexp,
      wholeWord,
      replace,
      literal: true,
      ...part,
    })
    view.dispatch({ effects: setSearchQuery.of(next) })
  }
  const onKeyDown = (event: KeyboardEvent) => {
    // CodeMirror needs the browser's event, not React's. The default is prevented only for a key
    // it has handled, so ordinary typing still reaches the fields.
    if (runScopeHandlers(view, event.nativeEvent, 'search-panel')) event.preventDefault()
  }
  // Other keys are left alone and bubble up to the handler of the bar.
  const onEnter = (act: (event: KeyboardEvent) => void) => (event: KeyboardEvent) => {
    if (event.key !== 'Enter') return
    event.preventDefault()
    act(event)
  }
  const matches = describeMatches(query, view.state)
  // Also true for a broken regular expression. The Find field therefore checks that something has
  // been typed before it marks itself as invalid.
  const isEmpty = !query.valid
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only passes on the keys of the fields in it
    <div
      className="flex flex-wrap items-center gap-1.5 border-line border-b bg-subtle px-2.5 py-1.5 font-sans"
      onKeyDown={onKeyDown}
    >
      <TextField
        size="small"
        aria-label="Find"
        placeholder="Find"
        value={search}
        onChange={(text) => change({ search: text })}
        onKeyDown={onEnter(({ shiftKey }) => (shiftKey ? findPrevious : findNext)(view))}
        aria-invalid={(regexp && search !== '' && isEmpty) || undefined}
        className="max-w-56 flex-[3_1_6rem]"
        main-field="true"
      />
      <div className="flex gap-0.5">
        {switches.map(({ option, icon, label }) => (
          <IconButton
            key={option}
            size="small"
            icon={icon}
            label={label}
            pressed={query[option]}
            onClick={() => change({ [option]: !query[option] })}
          />
        ))}
      </div>
      <div className="flex gap-0.5">
        <IconButton
          size="small"
          icon={ArrowUp}
          label="Previous match"
          shortcut="Shift+F3"
          disabled={isEmpty}
          onClick={() => findPrevious(view)}
        />
        <IconButton
          size="small"
          icon={ArrowDown}
          label="Next match"
          shortcut="F3"
          disabled={isEmpty}
          onClick={() => findNext(view)}
        />
      </div>
      <span role="status" className="min-w-18 text-secondary text-sm tabular-nums">
        {matches}
      </span>
      <TextField
        size="small"
        aria-label="Replace with"
        placeholder="Replace with"
        value={replace}
        onChange={(text) => change({ replace: text })}
        onKeyDown={onEnter(() => replaceNext(view))}
        className="max-w-44 flex-[2_1_6rem]"
      />
      <Button size="small" disabled={isEmpty} onClick={() => replaceNext(view)}>
        Replace
      </Button>
      <Button size="small" disabled={isEmpty} onClick={() => replaceAll(view)}>
        Replace All
      </Button>
      <IconButton
        className="ml-auto"
        size="small"
        icon={X}
        label="Close"
        shortcut="Escape"
        onClick={() => closeSearchPanel(view)}
      />
    </div>
  )
}
