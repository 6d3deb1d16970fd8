import { Skeleton } from '@/frontend/ui/Skeleton'

const widths = ['w-40', 'w-56', 'w-32', 'w-48', 'w-44', 'w-60', 'w-36', 'w-52']

/** Covers the old folder at once, but shows itself only when the new one takes a moment. */
export const LoadingRows = () => (
  <div role="status" aria-label="Loading" className="absolute inset-0">
    <div className="h-full bg-surface px-4 pt-1 opacity-100 transition-opacity delay-200 starting:opacity-0">
      {widths.map((width) => (
        <div key={width} className="flex h-7 items-center gap-2">
          <Skeleton className="size-4" />
          <Skeleton className={`h-3 ${width}`} />
        </div>
      ))}
    </div>
  </div>
)
