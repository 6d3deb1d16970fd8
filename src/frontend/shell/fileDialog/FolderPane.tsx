/*
 * Puts together the browsing part of a file dialog: places, path, search, column heads and list,
 * all on one folder store. Clicks, keys and typed paths end in the same few functions here, which
 * move to a folder through the store or hand a file to the caller. The path shows either as a bar
 * or as a field, depending on local state. The functions also keep the focus on the list after a
 * move, so that the keys go on working.
 */
import { ArrowUp, Eye } from 'lucide-react'
import { type ReactNode, useEffect, useId, useRef, useState } from 'react'
import { useStore } from 'zustand'
import type { FileFilter, FolderEntry, ResolvedPath } from '@/bridge/shell'
import { Callout } from '@/frontend/ui/Callout'
import { IconButton } from '@/frontend/ui/IconButton'
import { SearchField } from '@/frontend/ui/SearchField'
import { Skeleton } from '@/frontend/ui/Skeleton'
import { extractErrorMessage } from '@/shared/errorMessage'
import { EmptyFolder } from './EmptyFolder'
import { FileList, rowId } from './FileList'
import { FileListHead } from './FileListHead'
import type { FileSystem } from './fileSystem'
import type { FolderStore } from './folderStore'
import { PathBar } from './PathBar'
import { PathField } from './PathField'
import { PlaceList } from './PlaceList'
import { beginsPath, parentOf } from './paths'
import { useFolderKeys } from './useFolderKeys'

/**
 * Uneven, to look like names. Each also serves as a React key, so none may occur twice.
 */
const widths = ['w-40', 'w-56', 'w-32', 'w-48', 'w-44', 'w-60', 'w-36', 'w-52']

/** Covers the old folder at once, but shows itself only when the new one takes a moment. */
const LoadingRows = () => (
  <div role="status" aria-label="Loading" className="absolute inset-0">
    <div className="h-full bg-surface px-4 pt-1 opacity-100 transition-opacity delay-200 starting:opacity-0">
      {widths.map((width) => (
        <div key={width} className="flex h-7 items-center gap-2">
          <Skeleton className="size-4" />
          <Skeleton className={`h-3 ${width}`} />
        </div>
      ))}
    </div>
  </div>
)

interface FolderPaneProps {
  files: FileSystem
  folder: FolderStore
  filters: readonly FileFilter[]
  /** The list takes the focus when the dialog opens. */
  autoFocus?: boolean
  /** More buttons beside the path. */
  tools?: ReactNode
  /** Stands above the path. */
  head?: ReactNode
  /** A press on a file. */
  onPick?: (entry: FolderEntry) => void
  /** A file was opened by Enter or a double click. */
  onOpen: (entry: FolderEntry) => void
  /** A path was typed that is no folder. Returns what is wrong with it, or null. */
  onTypedFile: (found: ResolvedPath) => string | null
}

/** The places, the way to the folder, and what lies in it. */
export const FolderPane = ({
  files,
  folder,
  filters,
  autoFocus = false,
  tools,
  head,
  onPick,
  onOpen,
  onTypedFile,
}: FolderPaneProps) => {
  // Ties the search field to the list and is the base of the row ids.
  const listId = useId()
  const pane = useRef<HTMLDivElement>(null)
  const list = useRef<HTMLDivElement>(null)
  const search = useRef<HTMLInputElement>(null)
  // Null shows the path bar, a value the field that begins with this text. `selected` is true when
  // the current path is put up for editing, and false when the text was begun in the search field
  // and typing goes on.
  const [typing, setTyping] = useState<{ text: string; selected: boolean } | null>(null)
  const { places, path, status, notice, query, showHidden, sort, rows, selected, goTo, narrow, sortBy } =
    useStore(folder)
  // The focus can stay in the search field while its active descendant names this row; -1 means
  // none is named.
  const at = rows.findIndex((row) => row.path === selected)
  // Null at the top, which disables the button and makes `goUp` do nothing.
  const above = parentOf(path)
  // The focus may be on a button outside that opened this folder and is disabled now.
  useEffect(
    () =>
      folder.subscribe((now, before) => {
        // Acts only on a change of path with the focus outside the pane, so a person typing in the
        // search field isn't interrupted.
        const hasFocus = pane.current?.contains(document.activeElement)
        if (now.path !== before.path && !hasFocus) list.current?.focus()
      }),
    [folder],
  )
  // Moves and then focuses the list, since the crumb or button pressed may go away with the old
  // path. `preventScroll` leaves the scroll position to `FileList`. The places call `goTo`
  // directly and so don't move the focus.
  const go = (to: string, from?: string) => {
    goTo(to, from)
    list.current?.focus({ preventScroll: true })
  }
  // Hands over the folder it leaves as `from`, as a press on a crumb does.
  const goUp = () => above && go(above, path)
  // Folders are handled here for the keys and the double click alike, so the caller's `onOpen`
  // gets only files.
  const open = (entry: FolderEntry) => (entry.kind === 'folder' ? go(entry.path) : onOpen(entry))
  // Opens the field with the whole path; used by the pencil in the bar and by the keys.
  const editPath = () => setTyping({ text: path, selected: true })
  // Resolves what was typed, with the current folder as the base. Returns the message for the
  // field, or null when it was dealt with.
  const goTyped = async (typed: string) => {
    try {
      const found = await files.resolvePath(typed, path)
      // A folder needs no check. Anything else is put to the caller, who may accept it as an
      // answer or say what is wrong.
      const problem = found.kind === 'folder' ? null : onTypedFile(found)
      // Returns before the field is closed, so the typed text stays there to be corrected.
      if (problem) return problem
      setTyping(null)
      // For another kind there is nothing left to do, as `onTypedFile` has already taken it.
      if (found.kind === 'folder') go(found.path)
      return null
    } catch (error) {
      // A path that can't be resolved is reported in the field like any other problem.
      return extractErrorMessage(error)
    }
  }

  // Gets the same functions as the buttons, so keys and clicks can't drift apart.
  const onKeyDown = useFolderKeys({
    folder,
    list,
    search,
    onOpen: open,
    onGoUp: goUp,
    onEditPath: editPath,
  })

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: catches what its lists and fields leave
    <div ref={pane} className="flex min-h-0 flex-1" onKeyDown={onKeyDown}>
      <PlaceList places={places} path={path} onGo={goTo} />
      <section className="mr-2.5 flex min-w-0 flex-1 flex-col overflow-hidden rounded-xl border border-hairline bg-surface shadow-low">
        {head}
        <div className="flex items-center gap-1.5 p-2">
          <IconButton
            icon={ArrowUp}
            label="Folder above"
            shortcut="Alt+Up"
            disabled={!above}
            onClick={goUp}
          />
          {typing ? (
            <PathField
              start={typing}
              onGo={goTyped}
              onClose={(escaped) => {
                // Escape gives the focus back to the list. After any other close it stays where it
                // went.
                setTyping(null)
                if (escaped) list.current?.focus()
              }}
            />
          ) : (
            <PathBar key={path} path={path} onGo={(to) => go(to, path)} onEdit={editPath} />
          )}
          <SearchField
            ref={search}
            label="Filter"
            className="w-40"
            aria-controls={listId}
            aria-activedescendant={at < 0 ? undefined : rowId(listId, at)}
            value={query}
            onChange={(text) => {
              // Text that begins like a path isn't a search: it moves over to the path field as it
              // is, and the query stays unchanged.
              if (beginsPath(text, path)) setTyping({ text, selected: false })
              else narrow({ query: text })
            }}
          />
          <IconButton
            icon={Eye}
            label="Show hidden files"
            shortcut="Ctrl+H"
            pressed={showHidden}
            onClick={() => narrow({ showHidden: !showHidden })}
          />
          {tools}
        </div>
        {notice && (
          <div className="px-2 pb-2">
            <Callout kind="warning">{notice}</Callout>
          </div>
        )}
        <FileListHead sort={sort} onSort={sortBy} />
        <div className="relative min-h-0 flex-1" aria-busy={status.kind === 'loading'}>
          <FileList
            ref={list}
            id={listId}
            folder={folder}
            autoFocus={autoFocus}
            onPick={onPick}
            onOpen={open}
          />
          <div className="pointer-events-none absolute inset-0 *:pointer-events-auto empty:hidden">
            <EmptyFolder folder={folder} filters={filters} onLeave={() => list.current?.focus()} />
            {status.kind === 'loading' && <LoadingRows />}
          </div>
        </div>
      </section>
    </div>
  )
}
