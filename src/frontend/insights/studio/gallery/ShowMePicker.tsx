import { X } from 'lucide-react'
import { useMemo } from 'react'
import { AwaitParts } from '@/frontend/common/lazyPart'
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { findVisual } from '@/frontend/insights/insightVisuals'
import type { StyleProps } from '@/frontend/insights/visuals/visual'
import type { VisualSettings } from '@/frontend/insights/visuals/visualPatch'
import { CornerRoom } from '@/frontend/ui/cornerRoom'
import { IconButton } from '@/frontend/ui/IconButton'
import { TilePicker } from '@/frontend/ui/TilePicker'
import { getShowMeRecommendations } from '@/shared/insights/recognition/getShowMeRecommendations'
import { ADVANCED_ITEMS, GALLERY_ITEMS, type GalleryItem } from './galleryItems'

/** The kinds of visual, each marked by how well it suits the fields in use. */
const Gallery = ({ settings }: { settings: VisualSettings }) => {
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

/** Which visual draws the rows, and how. */
export const ShowMePicker = ({ onClose, ...style }: StyleProps & { onClose: () => void }) => {
  const { Style, styleHeading = 'Style' } = findVisual(style.settings.visualType) ?? {}
  return (
    <aside
      aria-label="Show Me"
      className="flex w-61 shrink-0 flex-col border-line border-l bg-subtle @max-4xl:w-48 @max-5xl:w-56"
    >
      <header className="flex h-9 shrink-0 items-center gap-1.5 pr-1.5 pl-3 text-xs">
        <h2 className="flex-1 font-semibold text-secondary">Show Me</h2>
        <span className="size-1.5 rounded-full bg-warm" />
        <span className="text-muted">Best fit</span>
        <IconButton icon={X} size="small" label="Hide Show Me & Style pane" onClick={onClose} />
      </header>
      <div className="relative min-h-0 flex-1 overflow-y-auto px-2.5 pt-0.5 pb-3 @max-4xl:px-2">
        <Gallery settings={style.settings} />
        {Style && (
          <section aria-label={styleHeading} className="mt-3 border-line border-t px-0.5 pt-2.5">
            <h3 className="font-semibold text-secondary text-xs">{styleHeading}</h3>
            <AwaitParts>
              <Style {...style} />
            </AwaitParts>
          </section>
        )}
        <CornerRoom />
      </div>
    </aside>
  )
}
