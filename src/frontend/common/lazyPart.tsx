// biome-ignore lint/style/noRestrictedImports: the one place that uses them
import { type ComponentType, lazy, Suspense, type SuspenseProps, useDeferredValue, useMemo } from 'react'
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
 * Goes around lazy parts. React shows each fallback for at least 300 ms, though the code arrives from this
 * machine in a few. Drawing again at each arrival shows the parts at once, and many of them between frames.
 */
export const AwaitParts = (props: SuspenseProps) => {
  const arrivals = useDeferredValue(useArrivals())
  // biome-ignore lint/correctness/useExhaustiveDependencies: an arrival draws it again
  return useMemo(() => <Suspense {...props} />, [props, arrivals])
}
