/*
 * Offers the same two ways into the samples as a slim strip: opening the sample workspace through
 * `useSample`, or browsing the library through the workbench store.
 */
import { ArrowRight, Sparkles } from 'lucide-react'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Button } from '@/frontend/ui/Button'
import { useSample } from './useSample'

/** The samples, for users who have connections of their own. */
export const SampleStrip = () => {
  // While the workspace opens, its button is disabled and reads "Opening…"; the library button
  // stays usable.
  const { isOpening, open } = useSample()
  const openSampleLibrary = useWorkbenchStore((state) => state.openSampleLibrary)
  // The text asks for a basis of 72 spacing units and may shrink, so on a narrow view the buttons
  // wrap below it, held to the right by `ml-auto`.
  return (
    <section className="flex flex-wrap items-center gap-x-2.5 gap-y-2 rounded-xl border border-warm/30 bg-warm-soft px-3.5 py-3 dark:bg-surface">
      <Sparkles className="size-4 text-warm" />
      <p className="min-w-0 flex-1 basis-72 text-pretty text-secondary">
        <strong className="mr-2 font-semibold text-strong">Industry Sample Library</strong>
        15 industry packs + ZozorUD playground with queries, dashboards & worksheets — no server required.
      </p>
      <div className="ml-auto flex flex-wrap gap-2.5">
        <Button disabled={isOpening} onClick={open}>
          {isOpening ? 'Opening…' : 'Open ZozorUD'}
        </Button>
        <Button variant="quiet" onClick={openSampleLibrary}>
          <span className="flex items-center gap-1.5">
            Browse All 15 Industry Samples
            <ArrowRight />
          </span>
        </Button>
      </div>
    </section>
  )
}
