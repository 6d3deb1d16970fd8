import { X } from 'lucide-react'
import { AwaitParts } from '@/frontend/common/lazyPart'
import { findVisual } from '@/frontend/insights/insightVisuals'
import type { StyleProps } from '@/frontend/insights/visuals/visual'
import { CornerRoom } from '@/frontend/ui/cornerRoom'
import { IconButton } from '@/frontend/ui/IconButton'
import { Gallery } from './Gallery'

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
