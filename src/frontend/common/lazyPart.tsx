// biome-ignore lint/style/noRestrictedImports: the one place that uses them
import { type ComponentType, lazy, Suspense, type SuspenseProps } from 'react'
import { create } from 'zustand'

const useArrivals = create(() => 0)
const countArrival = () => useArrivals.setState((count) => count + 1, true)

/** A component whose code is fetched when it is first drawn: `lazyPart(() => import('…'), 'SqlEditorView')`. */
export const lazyPart = <Name extends string, Props>(
  load: () => Promise<Record<Name, ComponentType<Props>>>,
  name: Name,
) =>
  lazy(() => {
    const part = load().then((module) => ({ default: module[name] }))
    part.then(countArrival, countArrival)
    return part
  })

/**
 * Stands around lazy parts. React by itself shows a fallback for 300 ms at least, and once more for each part inside
 * a part, while the code comes from this machine in a few. Drawn anew at each arrival, it shows them at once.
 */
export const AwaitParts = (props: SuspenseProps) => {
  useArrivals()
  return <Suspense {...props} />
}
