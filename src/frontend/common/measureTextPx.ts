import { estimateTextPx, type GridFont, type MeasureText } from '@/shared/grid/widths/measureText'

interface Measure {
  context: OffscreenCanvasRenderingContext2D
  fonts: Record<GridFont, string>
  /** The font that the context is set to: setting it takes longer than measuring. */
  current?: GridFont
}

/** Kept for the life of the window; null where the window can't draw. */
let known: Measure | null | undefined

const letterWidths: Record<GridFont, number[]> = { header: [], headerType: [], body: [], mono: [] }

const createMeasure = (): Measure | null => {
  if (typeof OffscreenCanvas === 'undefined') return null
  const context = new OffscreenCanvas(1, 1).getContext('2d')
  if (!context) return null
  // Until a font has come, its letters are measured in another.
  document.fonts.addEventListener('loadingdone', () => {
    for (const widths of Object.values(letterWidths)) widths.length = 0
  })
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

const measureExactly = (text: string, font: GridFont): number => {
  if (known === undefined) known = createMeasure()
  if (!known) return estimateTextPx(text, font)
  if (known.current !== font) known.context.font = known.fonts[font]
  known.current = font
  return known.context.measureText(text).width
}

const LAST_ASCII = 127

/**
 * The width of a text as the grids draw it. Asked for thousands of cells at a time: most are no wider than
 * `atLeast` by the sum of their letters, and need no measuring.
 */
export const measureTextPx: MeasureText = (text, font, atLeast = 0) => {
  const widths = letterWidths[font]
  let sum = 0
  for (let at = 0; at < text.length && sum <= atLeast; at++) {
    const code = text.charCodeAt(at)
    if (code <= LAST_ASCII) widths[code] ??= measureExactly(text.charAt(at), font)
    sum += widths[code] ?? Infinity
  }
  return sum <= atLeast ? atLeast : Math.max(atLeast, Math.ceil(measureExactly(text, font)))
}
