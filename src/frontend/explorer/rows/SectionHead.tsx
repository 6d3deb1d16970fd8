import { Star } from 'lucide-react'
import { toggleSection, useExplorerStore } from '@/frontend/explorer/explorerStore'
import { sectionMenu } from '@/frontend/explorer/menus/sectionMenu'
import { openExplorerMenu } from '@/frontend/explorer/openExplorerMenu'
import { getSectionLabel, type SectionKey } from '@/frontend/explorer/sections'
import { SIDEBAR_TOP_LIMIT } from '@/frontend/library/recencyRanking'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Section } from '@/frontend/ui/Section'
import { tinted } from '@/frontend/ui/tinted'
import { formatCount } from '@/shared/counts'
import { SectionActions } from './SectionActions'

const WarmStar = tinted(Star, 'text-warm')

/** Only of sections that don't list everything. */
const hintFor = (section: SectionKey, count: number): string | undefined => {
  if (section === 'favorites' || section === 'localFiles' || count <= SIDEBAR_TOP_LIMIT) return undefined
  return `Showing ${SIDEBAR_TOP_LIMIT} most recently accessed of ${formatCount(count)} · Open Library to browse all`
}

export const SectionHead = ({ section, count }: { section: SectionKey; count: number }) => {
  const isOpen = useExplorerStore((state) => state.expandedSections[section])
  const label = getSectionLabel(section)
  const countAction =
    section !== 'localFiles'
      ? {
          label: `Open ${label} Library (${formatCount(count)})`,
          run: () => useWorkbenchStore.getState().openLibraryTab(section),
        }
      : undefined
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the menu key works on the head's button
    <div
      title={hintFor(section, count)}
      onContextMenu={(event) => openExplorerMenu(event, label, sectionMenu(section, count))}
    >
      <Section
        title={label}
        icon={section === 'favorites' ? WarmStar : undefined}
        count={count}
        countAction={countAction}
        actions={<SectionActions section={section} />}
        open={isOpen}
        onToggle={() => toggleSection(section)}
      >
        {null}
      </Section>
    </div>
  )
}
