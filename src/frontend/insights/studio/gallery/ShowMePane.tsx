import { X } from 'lucide-react'
import { useMemo } from 'react'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { IconButton } from '@/frontend/ui/IconButton'
import { TilePicker } from '@/frontend/ui/TilePicker'
import type { InsightRecord } from '@/shared/insights/insightRecord'
import { getShowMeRecommendations } from '@/shared/insights/recognition/getShowMeRecommendations'
import { GALLERY_ITEMS } from './galleryItems'

interface ShowMePaneProps {
  draft: InsightRecord
  onClose: () => void
}

/** The kinds of chart, each marked by how well it suits the fields in use. */
export const ShowMePane = ({ draft, onClose }: ShowMePaneProps) => {
  const { visualType, encoding } = draft
  const fields = useInsightsStore((state) => state.classifiedFields)
  const setVisualType = useInsightsStore((state) => state.setVisualType)

  const tiles = useMemo(() => {
    const offered = getShowMeRecommendations(encoding, fields).filter((visual) =>
      GALLERY_ITEMS.some(({ value }) => value === visual.visualType),
    )
    const fitting = offered.filter(({ compatible }) => compatible)
    const best = fitting.toSorted((a, b) => b.score - a.score)[0]
    return GALLERY_ITEMS.map((item) => {
      const visual = offered.find(({ visualType }) => visualType === item.value)
      if (!visual) return item
      const { label, reason, requirementHint, compatible } = visual
      return {
        ...item,
        hint: compatible ? `${label} — ${reason}` : `${label} (${requirementHint})`,
        marked: visual === best,
        disabled: !compatible && item.value !== visualType,
      }
    })
  }, [encoding, fields, visualType])

  const active = GALLERY_ITEMS.find(({ value }) => value === visualType)?.value
  return (
    <aside
      aria-label="Show Me"
      className="w-61 shrink-0 overflow-y-auto border-line border-l bg-subtle p-2.5 @max-2xl:w-full @max-2xl:border-t @max-2xl:border-l-0"
    >
      <header className="mb-1.5 flex @max-2xl:hidden h-6 items-center gap-1.5 pl-0.5 text-xs">
        <h2 className="flex-1 font-semibold text-secondary">Show Me</h2>
        <span className="size-1.5 rounded-full bg-warm" />
        <span className="text-muted">Best fit</span>
        <IconButton icon={X} size="small" label="Hide Show Me & Style pane" onClick={onClose} />
      </header>
      <TilePicker
        aria-label="Visual type"
        options={tiles}
        value={active}
        onChange={setVisualType}
        className="@max-2xl:[--tile-width:54px]"
      />
    </aside>
  )
}
