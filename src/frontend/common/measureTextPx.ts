import { estimateTextPx, type GridFont, type MeasureText } from '@/shared/grid/widths/measureText'

interface Measure {
  context: OffscreenCanvasRenderingContext2D
  fonts: Record<GridFont, string>
  /** The context's own: setting it takes longer than measuring. */
  current?: GridFont
}

/** Kept for the life of the window; null where the window can't draw. */
let known: Measure | null | undefined

const createMeasure = (): Measure | null => {
  if (typeof OffscreenCanvas === 'undefined') return null
  const context = new OffscreenCanvas(1, 1).getContext('2d')
  if (!context) return null
  const style = getComputedStyle(document.documentElement)
  const sans = style.getPropertyValue('--font-sans') || 'sans-serif'
  const mono = style.getPropertyValue('--font-mono') || 'monospace'
  return {
    context,
    fonts: {
      header: `600 12px ${sans}`,
      headerType: `400 10px ${mono}`,
      body: `400 12px ${sans}`,
      mono: `400 12px ${mono}`,
    },
  }
}

/** The width of a text as the grids draw it. */
export const measureTextPx: MeasureText = (text, font) => {
  if (known === undefined) known = createMeasure()
  if (!known) return estimateTextPx(text, font)
  if (known.current !== font) known.context.font = known.fonts[font]
  known.current = font
  return Math.ceil(known.context.measureText(text).width)
}
