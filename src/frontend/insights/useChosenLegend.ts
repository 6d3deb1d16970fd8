import type { ChosenLegend } from './charts/legendChoice'
import { useInsightsStore } from './insightsStore'

/** The legend of a tile or, by its `homeId`, of the insight in front. */
export const useChosenLegend = (visualId: string): ChosenLegend => {
  const choice = useInsightsStore((state) => state.legends[visualId])
  const chooseInLegend = useInsightsStore((state) => state.chooseInLegend)
  return { choice, onChoose: (choice) => chooseInLegend(visualId, choice) }
}
