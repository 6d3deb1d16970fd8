import { useMemo } from 'react'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import type { VisualSettings } from '@/frontend/insights/visuals/visualPatch'
import { TilePicker } from '@/frontend/ui/TilePicker'
import { getShowMeRecommendations } from '@/shared/insights/recognition/getShowMeRecommendations'
import { ADVANCED_ITEMS, GALLERY_ITEMS, type GalleryItem } from './galleryItems'

/** The kinds of visual, each marked by how well it suits the fields in use. */
export const Gallery = ({ settings }: { settings: VisualSettings }) => {
  const { visualType: active, encoding, mapConfig, decompConfig } = settings
  const fields = useInsightsStore((state) => state.classifiedFields)
  const setVisualType = useInsightsStore((state) => state.setVisualType)
  const offered = useMemo(
    () => getShowMeRecommendations(encoding, fields, mapConfig, decompConfig),
    [encoding, fields, mapConfig, decompConfig],
  )

  const toTiles = (items: GalleryItem[]) =>
    items.flatMap((item) => {
      const visual = offered.find(({ visualType }) => visualType === item.value)
      if (!visual) return []
      const { label, reason, requirementHint, compatible, recommended } = visual
      const hint = compatible ? `${label} — ${reason}` : `${label} (${requirementHint})`
      return [{ ...item, hint, marked: recommended, dimmed: !compatible && item.value !== active }]
    })

  const picker = {
    columns: 3,
    className: '@max-4xl:tracking-tighter',
    markHint: 'Recommended visual',
    value: active === 'dashboard' ? undefined : active,
    onChange: setVisualType,
  }
  return (
    <>
      <TilePicker aria-label="Visual type" options={toTiles(GALLERY_ITEMS)} {...picker} />
      <h3 className="my-1.5 flex items-center gap-2 pl-0.5 font-medium text-muted text-xs after:h-px after:flex-1 after:bg-line">
        Advanced
      </h3>
      <TilePicker aria-label="Advanced visual type" options={toTiles(ADVANCED_ITEMS)} {...picker} />
    </>
  )
}
