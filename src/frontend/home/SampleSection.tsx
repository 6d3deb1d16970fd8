/*
 * Presents the samples as a large card with a decorative scene and two ways in. One button opens
 * the sample workspace directly through `useSample`, the other opens the library of industry packs
 * through the workbench store.
 */
import { ArrowRight, Sparkles } from 'lucide-react'
import { BrandMark } from '@/frontend/appearance/BrandMark'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Button } from '@/frontend/ui/Button'
import { Spinner } from '@/frontend/ui/Spinner'
import { TilePlain } from './TilePlain'
import { useSample } from './useSample'

/** The samples, for users who have nothing to connect to yet. */
export const SampleSection = () => {
  // `isOpening` disables the button and swaps its text and icon, so a second click cannot start
  // another opening meanwhile.
  const { isOpening, open } = useSample()
  const openSampleLibrary = useWorkbenchStore((state) => state.openSampleLibrary)
  // The section is its own size container: on a narrow card the scene is hidden and the text takes
  // the full width, on a wide one the text is capped to leave the scene room. The scene is
  // positioned absolutely and so never adds to the card's height. On first display the plain fades
  // in at once; shadow and mark follow 200ms later, unless the user prefers reduced motion, when
  // that delay is dropped.
  return (
    <section className="kx-glass-card @container relative overflow-hidden rounded-xl border border-line bg-surface px-5 py-5 shadow-low">
      <div className="home-scene absolute top-[54%] left-[79%] -translate-1/2 @max-2xl:hidden">
        <TilePlain className="home-plain transition-[opacity,translate] duration-700 starting:translate-y-6 starting:opacity-0" />
        <span className="home-shadow transition-opacity duration-700 motion-safe:delay-200 starting:opacity-0" />
        <span className="home-mark transition-[opacity,translate] duration-700 motion-safe:delay-200 starting:-translate-y-3/4 starting:opacity-0">
          <BrandMark />
        </span>
      </div>
      <div className="relative @2xl:max-w-120">
        <h2 className="flex items-center gap-2 font-semibold text-lg">
          <Sparkles className="size-4 text-warm" />
          Try Sample Workspace (ZozorUD)
        </h2>
        <p className="mt-1 mb-4 text-balance text-secondary">
          Explore ZozorUD immediately or browse 15 ready-to-run industry packs (Manufacturing, Healthcare,
          SaaS, Banking, Logistics & more) — no server required.
        </p>
        <div className="flex flex-wrap gap-2">
          <Button onClick={openSampleLibrary}>
            <span className="flex items-center gap-1.5">
              Browse All 15 Industry Samples
              <ArrowRight />
            </span>
          </Button>
          <Button variant="primary" disabled={isOpening} onClick={open}>
            <span className="flex items-center gap-1.5">
              {isOpening ? 'Opening ZozorUD…' : 'Open ZozorUD'}
              {isOpening ? <Spinner /> : <ArrowRight />}
            </span>
          </Button>
        </div>
      </div>
    </section>
  )
}
