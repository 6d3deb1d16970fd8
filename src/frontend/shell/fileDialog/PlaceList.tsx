/*
 * Shows the known places in two titled sections, with the drives apart from the rest, and marks
 * the row whose path is the current folder. It keeps no state: a click hands the place's path to
 * `onGo`, and the mark moves once the parent passes a new `path`.
 */
import { Download, FileText, HardDrive, House, Monitor } from 'lucide-react'
import type { Place } from '@/bridge/shell'
import { ListRow } from '@/frontend/ui/ListRow'
import { roving } from '@/frontend/ui/roving'
import { Section } from '@/frontend/ui/Section'

const icons = { home: House, desktop: Monitor, documents: FileText, downloads: Download, drive: HardDrive }

interface PlaceListProps {
  places: readonly Place[]
  path: string
  onGo: (path: string) => void
}

export const PlaceList = ({ places, path, onGo }: PlaceListProps) => {
  // The order of `places` holds within each group. A group without places is dropped below, so
  // that no title stands over nothing.
  const groups = [
    { title: 'Places', places: places.filter(({ kind }) => kind !== 'drive') },
    { title: 'Drives', places: places.filter(({ kind }) => kind === 'drive') },
  ]
  return (
    <nav
      aria-label="Places"
      className="flex w-44 shrink-0 flex-col gap-1.5 overflow-y-auto px-2.5"
      {...roving('vertical')}
    >
      {groups
        .filter((group) => group.places.length > 0)
        .map((group) => (
          <Section key={group.title} title={group.title}>
            {group.places.map((place) => (
              <ListRow
                key={place.path}
                icon={icons[place.kind]}
                selected={place.path === path}
                onClick={() => onGo(place.path)}
              >
                {place.name}
              </ListRow>
            ))}
          </Section>
        ))}
    </nav>
  )
}
