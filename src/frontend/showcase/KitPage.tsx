/*
 * Shows the examples of the kit as a page of titled sections, painted in one theme or in two
 * columns. The chosen theme and palette are the page's state; a change of either repaints the
 * document root in an effect and the columns through their refs. The theme is also written to the
 * address's hash, from which the next load starts.
 */
import { type ReactNode, useLayoutEffect, useState } from 'react'
import { getPaletteById } from '@/frontend/appearance/findPalette'
import { paintElement } from '@/frontend/appearance/paintElement'
import { DEFAULT_PALETTE } from '@/frontend/appearance/palettes'
import { Select } from '@/frontend/ui/overlay/Select'
import { SegmentedControl } from '@/frontend/ui/SegmentedControl'
import { buttonExamples } from './buttonExamples'
import { choiceExamples } from './choiceExamples'
import { dialogExamples } from './dialogExamples'
import { fieldExamples } from './fieldExamples'
import { fileDialogExamples } from './fileDialogExamples'
import { frameExamples } from './frameExamples'
import { paletteOptions } from './layout'
import { listExamples } from './listExamples'
import { menuExamples } from './menuExamples'
import { messageExamples } from './messageExamples'
import { selectExamples } from './selectExamples'
import { toastExamples } from './toastExamples'

const overlayExamples: KitExample[] = [
  ...menuExamples,
  ...selectExamples,
  ...dialogExamples,
  ...toastExamples,
]

const controlExamples: KitExample[] = [
  ...buttonExamples,
  ...fieldExamples,
  ...choiceExamples,
  ...frameExamples,
  ...listExamples,
  ...messageExamples,
]

/**
 * One section of the page, supplied by the example modules and rendered once in each visible
 * column.
 */
export interface KitExample {
  /**
   * Also the section's React key, so it must be unique among all examples.
   */
  title: string
  /** Given the whole width instead of a column. */
  wide?: boolean
  /**
   * Rendered as a component and not called, so it may use hooks; with both themes on show, each
   * column keeps its own state.
   */
  show: () => ReactNode
}

const examples = [...controlExamples, ...overlayExamples, ...fileDialogExamples]

/**
 * The literal types kept by "as const" make up Choice, so a value added here also needs an entry
 * in themesOf.
 */
const choices = [
  { value: 'light', label: 'Light' },
  { value: 'dark', label: 'Dark' },
  { value: 'both', label: 'Both' },
] as const

type Choice = (typeof choices)[number]['value']

const themesOf = { light: ['light'], dark: ['dark'], both: ['light', 'dark'] } as const

/** Every control of the kit in all its states, in one theme or in both side by side. */
export const KitPage = () => {
  // "#dark" starts in dark; an empty or unknown hash falls back to light.
  const [choice, setChoice] = useState<Choice>(
    choices.find(({ value }) => location.hash === `#${value}`)?.value ?? 'light',
  )
  const [paletteId, setPaletteId] = useState(DEFAULT_PALETTE.id)
  const palette = getPaletteById(paletteId)
  // Runs before the browser paints, so the new colours appear together with the new choice.
  useLayoutEffect(() => {
    location.hash = choice
    // The root can wear one theme only, so "both" gives it light. The header stands outside the
    // columns and follows the root.
    const [theme] = themesOf[choice]
    paintElement(document.documentElement, palette[theme], theme)
  }, [choice, palette])
  return (
    <div className="grid h-full grid-rows-[48px_1fr]">
      <header className="flex items-center justify-between px-6">
        <h1 className="font-semibold text-lg">Tessarel kit</h1>
        <div className="flex gap-2">
          <Select label="Palette" options={paletteOptions} value={paletteId} onChange={setPaletteId} />
          <SegmentedControl aria-label="Theme" options={choices} value={choice} onChange={setChoice} />
        </div>
      </header>
      <main className="flex min-h-0 overflow-auto">
        {themesOf[choice].map((theme) => (
          <div
            key={theme}
            ref={(element) => {
              // React calls a ref again when its function changes, so a new palette reaches
              // columns that are already there. The call with null, on detaching, is skipped.
              if (element) paintElement(element, palette[theme], theme)
            }}
            className="h-fit min-h-full min-w-0 flex-1 bg-surface px-6 pt-6 text-strong"
          >
            <div className={choice === 'both' ? 'columns-[290px] gap-8' : 'columns-[340px] gap-10'}>
              {examples.map(({ title, wide, show: Show }) => (
                <section key={title} className={wide ? 'mb-8 [column-span:all]' : 'mb-8 break-inside-avoid'}>
                  <h2 className="mb-2.5 font-medium text-muted text-xs">{title}</h2>
                  <Show />
                </section>
              ))}
            </div>
          </div>
        ))}
      </main>
    </div>
  )
}
