/*
 * Draws one picture choice as a toggle button, and the four-column grid that such tiles sit in.
 * The button keeps no choice of its own: the caller says through `selected` whether it is on, and
 * `aria-pressed` carries that both to assistive technology and to the styles of the ring and the
 * label. A tile without a URL, or whose image fails to load, shows its icon.
 */
import { Image } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { CheckBadge } from '@/frontend/ui/CheckBadge'
import type { Icon } from '@/frontend/ui/icon'

interface PictureTileProps {
  label: string
  url: string | null
  /** Stands in for a picture that there isn't. */
  icon?: Icon
  /** Small labels in the upper left corner. */
  badges?: ReactNode
  selected: boolean
  onClick: () => void
}

export const TileGrid = ({ children }: { children: ReactNode }) => (
  <div className="grid grid-cols-4 gap-x-2.5 gap-y-2">{children}</div>
)

export const PictureTile = ({
  label,
  url,
  icon: Icon = Image,
  badges,
  selected,
  onClick,
}: PictureTileProps) => {
  // Belongs to the mounted tile, not to the URL, so a list that keys its tiles by picture gives
  // each one its own try at loading.
  const [hasFailed, setHasFailed] = useState(false)
  return (
    <button
      type="button"
      title={label}
      aria-pressed={selected}
      onClick={onClick}
      className="group/tile block w-full min-w-0 rounded-lg text-left text-secondary outline-offset-4 transition-colors hover:text-strong aria-pressed:font-medium aria-pressed:text-strong"
    >
      <span className="relative grid aspect-16/10 place-items-center overflow-hidden rounded-lg bg-subtle text-muted ring-accent ring-offset-surface transition-shadow group-aria-pressed/tile:ring-2 group-aria-pressed/tile:ring-offset-1">
        {url && !hasFailed ? (
          <img
            src={url}
            alt=""
            loading="lazy"
            decoding="async"
            draggable={false}
            onError={() => setHasFailed(true)}
            className="absolute inset-0 size-full object-cover transition-[scale] duration-200 group-hover/tile:scale-105"
          />
        ) : (
          <Icon className="size-5" />
        )}
        <span className="absolute inset-0 flex items-start gap-1 rounded-lg border border-strong/12 p-1">
          {badges}
          {selected && <CheckBadge className="ml-auto ring-1 ring-accent-fg" />}
        </span>
      </span>
      <span className="mt-1 block truncate px-0.5 text-xs">{label}</span>
    </button>
  )
}
