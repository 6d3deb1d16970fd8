/*
 * Shows the active brand kit's logo, name and footer note in a strip, leaving out a missing logo
 * or note.
 */
import { Truncate } from '@/frontend/ui/Truncate'
import { useBrandLogo } from './brand/useBrandLogo'
import { selectActiveBrandKit, useBrandKitStore } from './brandKitStore'

/** Whose data is being presented. Nothing, unless the active brand kit asks for it. */
export const BrandHeader = () => {
  const kit = useBrandKitStore(selectActiveBrandKit)
  // Called before the early return to keep the hook order, so it must also take `null` when there
  // is no kit or logo.
  const logo = useBrandLogo(kit?.logoAssetId ?? null)
  if (!kit?.showInPresentMode) return null
  return (
    <section aria-label="Brand" className="flex h-12 shrink-0 items-center gap-3 border-warm border-b-2 px-4">
      {logo && <img src={logo} alt={kit.name} draggable={false} className="h-7 max-w-35 object-contain" />}
      <Truncate className="font-semibold text-lg tracking-tight">{kit.name}</Truncate>
      {kit.footerNote && <Truncate className="ml-auto text-secondary text-sm">{kit.footerNote}</Truncate>}
    </section>
  )
}
