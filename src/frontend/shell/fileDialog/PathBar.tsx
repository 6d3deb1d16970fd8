/*
 * Draws the path as a row of buttons and measures itself to see whether they fit. While they
 * overflow, a layout effect moves one more of the upper folders into a menu and renders again. A
 * press on a folder goes there; a press on the empty part of the bar, or on the pencil, asks for
 * the path field.
 */
import { ChevronRight, Ellipsis, HardDrive, Pencil } from 'lucide-react'
import { Fragment, useLayoutEffect, useRef, useState } from 'react'
import { cx } from '@/frontend/ui/cx'
import { IconButton } from '@/frontend/ui/IconButton'
import { Menu } from '@/frontend/ui/overlay/Menu'
import { Truncate } from '@/frontend/ui/Truncate'
import { crumbsOf } from './paths'

/**
 * Common to the crumbs and the button of the menu, so both have the same height and padding.
 */
const press = 'h-5.5 min-w-0 rounded-sm px-1.5 transition-colors hover:bg-hover hover:text-strong'

interface PathBarProps {
  path: string
  onGo: (path: string) => void
  /** Asks for the field where a path can be typed. */
  onEdit: () => void
}

/** The folders on the way to this one. Where room is short, the upper ones move into a menu. */
export const PathBar = ({ path, onGo, onEdit }: PathBarProps) => {
  const bar = useRef<HTMLDivElement>(null)
  // How many crumbs, counted from the top, are in the menu. It only grows while the bar is
  // mounted; `FolderPane` gives the bar the path as its key, so another folder starts again at 0.
  const [folded, setFolded] = useState(0)
  const crumbs = crumbsOf(path)
  const shown = crumbs.slice(folded)
  // Each fold changes `folded`, which runs the effect again. With five crumbs and room for three
  // beside the menu, it goes from 0 to 1 to 2 and stops. As a layout effect it does this before
  // painting, so the steps aren't seen.
  useLayoutEffect(() => {
    const element = bar.current
    if (!element) return
    const fold = () => {
      // The last crumb is never folded; left alone, it may shrink and cut its name instead.
      // `folded` is that of this render, so two calls before the next one still fold a single
      // crumb.
      if (element.scrollWidth > element.clientWidth && shown.length > 1) setFolded(folded + 1)
    }
    fold()
    // A narrower window changes none of the dependencies, so the size of the bar is watched too.
    // The cleanup matters, because an old observer would go on with an outdated count.
    const size = new ResizeObserver(fold)
    size.observe(element)
    return () => size.disconnect()
  }, [folded, shown.length])

  // A click on the bar counts only when it hits the bar itself, as clicks on the crumbs bubble up
  // to it. The menu lists the nearest folder first, so the folded crumbs are reversed.
  return (
    <nav
      aria-label="Path"
      className="group flex h-7 min-w-0 flex-1 items-center rounded-md border border-edge bg-surface pl-0.5 text-secondary transition-colors hover:border-muted"
    >
      {/* biome-ignore lint/a11y/noStaticElementInteractions: a larger aim for the button at the end */}
      {/* biome-ignore lint/a11y/useKeyWithClickEvents: a larger aim for the button at the end */}
      <div
        ref={bar}
        onClick={(event) => event.target === event.currentTarget && onEdit()}
        className="flex h-full min-w-0 flex-1 cursor-text items-center overflow-hidden"
      >
        {folded > 0 && (
          <Menu
            trigger={
              <button type="button" aria-label="Folders above" className={press}>
                <Ellipsis />
              </button>
            }
            entries={crumbs
              .slice(0, folded)
              .toReversed()
              .map((crumb) => ({ label: crumb.name, onSelect: () => onGo(crumb.path) }))}
          />
        )}
        {shown.map((crumb, at) => {
          // The current folder: it gets more width than the others and is marked as the location.
          // Beside others no crumb shrinks, as otherwise the overflow that `fold` looks for might
          // not show.
          const isLast = at === shown.length - 1
          return (
            <Fragment key={crumb.path}>
              {folded + at > 0 && <ChevronRight className="-mx-0.5 size-3 text-muted" />}
              <button
                type="button"
                aria-label={crumb.name}
                aria-current={isLast ? 'location' : undefined}
                onClick={() => onGo(crumb.path)}
                className={cx(
                  press,
                  shown.length > 1 && (isLast ? 'max-w-72 shrink-0' : 'max-w-48 shrink-0'),
                  isLast && 'font-medium text-strong',
                )}
              >
                {crumb.name === '/' ? <HardDrive /> : <Truncate>{crumb.name}</Truncate>}
              </button>
            </Fragment>
          )
        })}
      </div>
      <IconButton
        icon={Pencil}
        label="Type a path"
        shortcut="CmdOrCtrl+L"
        size="small"
        className="opacity-0 focus-visible:opacity-100 group-hover:opacity-100"
        onClick={onEdit}
      />
    </nav>
  )
}
