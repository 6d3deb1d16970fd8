/*
 * Renders a standalone page that draws each chart example as a tile under one shared set of
 * controls. The page component owns the mode, theme, chart palette and replay counter and passes
 * them down, so a change in the header reaches every tile at once. Colours take two routes from
 * the same tokens: they become a chart theme for the chart options, and they go to paintElement
 * with the document element for the surrounding interface. Legend choices stay inside each tile.
 */
import { useLayoutEffect, useMemo, useState } from 'react'
import { createRoot } from 'react-dom/client'
import '@/frontend/ui/theme.css'
import { getPaletteById } from '@/frontend/appearance/findPalette'
import { paintElement } from '@/frontend/appearance/paintElement'
import { DEFAULT_PALETTE } from '@/frontend/appearance/palettes'
import type { ResolvedMode } from '@/frontend/appearance/themeMode'
import { buildChartOption } from '@/frontend/insights/charts/buildChartOption'
import { ChartCanvas } from '@/frontend/insights/charts/ChartCanvas'
import { CATEGORICAL_PALETTES } from '@/frontend/insights/charts/colors/categoricalPalettes'
import type { LegendChoice } from '@/frontend/insights/charts/legendChoice'
import { type ChartTheme, toChartTheme } from '@/frontend/insights/charts/theme/chartTheme'
import { Button } from '@/frontend/ui/Button'
import { Select } from '@/frontend/ui/overlay/Select'
import { SegmentedControl } from '@/frontend/ui/SegmentedControl'
import type { CategoricalPaletteId } from '@/shared/insights/colorConfig'
import { type ChartExample, chartExamples, contentOf } from './chartExamples'
import { paletteOptions } from './layout'

interface ChartTileProps {
  example: ChartExample
  theme: ChartTheme
  paletteId: CategoricalPaletteId
  epoch: number
}

const ChartTile = ({ example, theme, paletteId, epoch }: ChartTileProps) => {
  const content = useMemo(() => contentOf(example), [example])
  // The page's paletteId is spread in last, so it overrides whatever palette the example's own
  // colour config names, while the example object stays untouched. The epoch is not a dependency:
  // Replay hands the canvas a new epoch with the same option object, so nothing is rebuilt.
  const option = useMemo(() => {
    const { encoding } = example
    const colorConfig = { ...encoding.colorConfig, paletteId }
    return buildChartOption({ ...content, encoding: { ...encoding, colorConfig }, theme })
  }, [example, content, theme, paletteId])
  const [choice, onChoose] = useState<LegendChoice>()
  return (
    <section className="grid gap-2 rounded-xl border border-line bg-surface p-3">
      <h2 className="font-semibold">{example.title}</h2>
      <ChartCanvas option={option} legend={{ choice, onChoose }} animationEpoch={epoch} className="h-70" />
    </section>
  )
}

const chartPalettes = CATEGORICAL_PALETTES.map(({ id, label }) => ({ value: id, label }))
const modes = [
  { value: 'light', label: 'Light' },
  { value: 'dark', label: 'Dark' },
] as const

const ChartPage = () => {
  // Only the exact hash #dark starts in dark mode; an empty or unknown hash gives light.
  const [mode, setMode] = useState<ResolvedMode>(location.hash === '#dark' ? 'dark' : 'light')
  const [themeId, setThemeId] = useState(DEFAULT_PALETTE.id)
  const [paletteId, setPaletteId] = useState<CategoricalPaletteId>('theme')
  const [epoch, setEpoch] = useState(0)
  const tokens = getPaletteById(themeId)[mode]
  const theme = useMemo(() => toChartTheme(tokens, mode), [tokens, mode])
  // Writes the mode back to the hash, so a reload starts in the mode last chosen. A layout effect
  // runs before the browser paints, which keeps a frame with the old colours off the screen.
  useLayoutEffect(() => {
    location.hash = mode
    paintElement(document.documentElement, tokens, mode)
  }, [mode, tokens])
  return (
    <div className="grid h-full grid-rows-[48px_1fr] text-strong">
      <header className="flex items-center gap-2 px-6">
        <h1 className="mr-auto font-semibold text-lg">Charts</h1>
        <Button onClick={() => setEpoch(epoch + 1)}>Replay</Button>
        <Select label="Theme" options={paletteOptions} value={themeId} onChange={setThemeId} />
        <Select label="Colours" options={chartPalettes} value={paletteId} onChange={setPaletteId} />
        <SegmentedControl aria-label="Mode" options={modes} value={mode} onChange={setMode} />
      </header>
      <main className="grid grid-cols-[repeat(auto-fill,minmax(420px,1fr))] content-start gap-4 overflow-auto px-6 pb-6">
        {chartExamples.map((example) => (
          <ChartTile key={example.title} {...{ example, theme, paletteId, epoch }} />
        ))}
      </main>
    </div>
  )
}

const root = document.getElementById('root')
if (root) createRoot(root).render(<ChartPage />)
