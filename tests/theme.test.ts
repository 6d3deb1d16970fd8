import { expect, test } from 'vitest'
import { getPaletteById } from '@/frontend/appearance/findPalette'
import { AURELIN_PALETTES, PALETTES } from '@/frontend/appearance/palettes'
import { normalizeHexColor } from '@/shared/appearance/color'
import { getContrastRatio } from '@/shared/appearance/contrast'
import { tokensToCssVariables } from '@/shared/appearance/themeTokens'
import { shareWindow } from './support/window'

const { openWindow } = shareWindow()

test('the first frame has the colours of the chosen theme', async () => {
  const page = await openWindow()
  await page.evaluate(() =>
    localStorage.setItem('vorlund.theme.v1', '{"paletteId":"rosso-corsa","themeMode":"dark"}'),
  )
  await page.addInitScript(() => {
    requestAnimationFrame(() => {
      const root = document.documentElement
      root.dataset.firstFrame = getComputedStyle(root).getPropertyValue('--outer-shell')
    })
  })
  await page.reload()
  const firstFrame = await page.waitForFunction(() => document.documentElement.dataset.firstFrame)
  expect(await firstFrame.jsonValue()).toBe(getPaletteById('rosso-corsa').dark.outerShell)
})

test('a change of theme fades nothing, and the style sheet beneath it has the default colours', async () => {
  const page = await openWindow()
  await page.getByRole('button', { name: 'Color Palette, Theme & Backgrounds' }).click()
  const dark = page.getByRole('radio', { name: 'Dark' })
  const { theme, fades, declared } = await dark.evaluate(async (radio: HTMLElement) => {
    await Promise.allSettled(document.getAnimations().map((animation) => animation.finished))
    radio.click()
    const root = document.documentElement
    const fades = document.getAnimations().length
    const names = [...root.style].filter((name) => /^--(?!chart-|toast-)/.test(name))
    root.removeAttribute('style')
    const style = getComputedStyle(root)
    return {
      theme: root.dataset.theme,
      fades,
      declared: names.map((name) => [name, style.getPropertyValue(name)] as const),
    }
  })
  expect({ theme, fades }).toEqual({ theme: 'dark', fades: 0 })
  const painted = tokensToCssVariables(getPaletteById('default').light)
  expect(declared).toHaveLength(21)
  for (const [name, color] of declared) expect(normalizeHexColor(color), name).toBe(painted[name])
})

test('accent text can be read on a picked row in every palette', async () => {
  const page = await openWindow()
  for (const mode of ['light', 'dark'] as const) {
    const themes = [...PALETTES, ...AURELIN_PALETTES].map((palette) => tokensToCssVariables(palette[mode]))
    const painted = await page.evaluate(
      ([mode, themes]) =>
        themes.map((variables) => {
          const row = document.createElement('div')
          row.dataset.theme = mode
          row.className = 'bg-pick text-accent'
          for (const [name, color] of Object.entries(variables)) row.style.setProperty(name, color)
          const { backgroundColor, color } = getComputedStyle(document.body.appendChild(row))
          const canvas = new OffscreenCanvas(1, 1).getContext('2d')
          return [variables['--outer-shell'] ?? '', backgroundColor, color].map((layer) => {
            if (!canvas) return ''
            canvas.fillStyle = layer
            canvas.fillRect(0, 0, 1, 1)
            return `rgb(${canvas.getImageData(0, 0, 1, 1).data.slice(0, 3)})`
          })
        }),
      [mode, themes] as const,
    )
    for (const [, ground = '', text = ''] of painted)
      expect(getContrastRatio(text, ground), `${text} on ${ground}`).toBeGreaterThanOrEqual(4.5)
  }
})
