import { Spinner } from '@/frontend/ui/Spinner'

/** Shown while a view's code loads. It fades in late, so that a short wait doesn't flicker. */
export const ViewLoading = ({ text }: { text: string }) => (
  <div
    role="status"
    className="flex h-full items-center justify-center gap-2.5 text-secondary transition-opacity delay-200 starting:opacity-0"
  >
    <Spinner className="size-4 text-accent" />
    {text}
  </div>
)
