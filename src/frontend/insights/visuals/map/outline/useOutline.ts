/*
 * Loads an outline, registers it with the chart library and hands it to a component. Importing the
 * module adds the chart types and components that maps need. The hook then asks for the outline,
 * which comes from the registered ones, from a load already under way, or from a new load.
 * Finished outlines stay in memory, while pending loads are dropped once they settle.
 */
import { HeatmapChart, MapChart } from 'echarts/charts'
import { GeoComponent, VisualMapContinuousComponent } from 'echarts/components'
import { use as addToLibrary, registerMap } from 'echarts/core'
import { useEffect, useState } from 'react'
import { CHART_PARTS } from '@/frontend/insights/charts/canvas/chartLibrary'
import { extractErrorMessage } from '@/shared/errorMessage'
import { getOrMake } from '@/shared/getOrMake'
import type { OutlineName } from '@/shared/insights/mapConfig'
import type { Outline } from '@/shared/insights/outlines/outline'
import { loadOutline } from './loadOutline'

addToLibrary([GeoComponent, HeatmapChart, MapChart, VisualMapContinuousComponent])
CHART_PARTS.push('geo', 'visualMap')

const registeredMaps = new Map<OutlineName, Outline>()
const pendingLoads = new Map<OutlineName, Promise<Outline>>()

const register = async (name: OutlineName): Promise<Outline> => {
  const outline = await loadOutline(name)
  registerMap(name, { type: 'FeatureCollection', features: outline.shapes })
  // Set only after registerMap, so whatever is found here can be drawn at once.
  registeredMaps.set(name, outline)
  return outline
}

/** All maps of the window share one load. After a failure the next one tries again. */
const ensureGeoMapRegistered = async (name: OutlineName): Promise<Outline> =>
  registeredMaps.get(name) ??
  getOrMake(pendingLoads, name, () => register(name).finally(() => pendingLoads.delete(name)))

/** The outline once the chart library knows it, or why it doesn't. For another name, mount anew. */
export const useOutline = (name: OutlineName): { outline?: Outline; error?: string; retry: () => void } => {
  // A map registered earlier is there on the first render, without a loading state.
  const [outline, setOutline] = useState(registeredMaps.get(name))
  const [error, setError] = useState<string>()
  useEffect(() => {
    // An error halts loading until retry clears it; that changes a dependency, which runs the
    // effect again.
    if (error !== undefined) return
    ensureGeoMapRegistered(name).then(setOutline, (failure: unknown) =>
      setError(extractErrorMessage(failure)),
    )
  }, [name, error])
  return { outline, error, retry: () => setError(undefined) }
}
