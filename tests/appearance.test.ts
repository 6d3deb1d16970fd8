/*
 * Drives the running program in a real browser through its backgrounds, brand kits and insight
 * backgrounds. Each test opens its own program through `openOn`, with a folder and a fixed day of
 * its own, and then follows one long path in which each step builds on the state left by those
 * before. Generated pictures of known width show which image is on screen.
 */
import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Locator, Page } from 'playwright-core'
import sharp from 'sharp'
import { expect, test } from 'vitest'
import { getPaletteById } from '@/frontend/appearance/findPalette'
import { shareBrowser, skipOnboarding } from './support/browser'
import { makeFolder, READY, startProgram } from './support/program'

const browser = shareBrowser()

/** A program of its own, since images and kits stay on its disk, and a day of its own, since holidays come and go. */
const openOn = async (day: string) => {
  const page = await browser().newPage({ viewport: { width: 1400, height: 880 }, colorScheme: 'light' })
  await skipOnboarding(page)
  // Set before the page loads, so its first look at the date already sees the test's day. A time
  // without a zone is local, and noon is far from either midnight.
  await page.clock.setFixedTime(`${day}T12:00`)
  await page.goto(await startProgram({ configFolder: makeFolder() }).waitFor(READY))
  const popover = page.getByRole('dialog', { name: 'Color Palette, Appearance & Backgrounds' })
  const themeButton = page.getByRole('button', { name: 'Color Palette, Theme & Backgrounds' })
  // Matches nothing while no background is shown, because the attribute has to be true.
  const photo = page.locator('[data-has-bg=true] > [aria-hidden] > img')
  return { page, popover, themeButton, photo }
}

/**
 * Writes the file to disk and types its path into the program's own dialog. Waiting for that
 * dialog to go keeps later clicks from landing on it.
 */
const chooseFile = async (page: Page, title: string, name: string, content: Buffer | string) => {
  const path = join(makeFolder(), name)
  writeFileSync(path, content)
  const files = page.getByRole('dialog', { name: title })
  await files.getByRole('button', { name: 'Type a path' }).click()
  await files.getByRole('textbox', { name: 'Path' }).fill(path)
  await page.keyboard.press('Enter')
  await files.waitFor({ state: 'hidden' })
}

/**
 * The width of 64 is what later tells an uploaded photo from a built-in one.
 */
const makePhoto = (background: string) =>
  sharp({ create: { width: 64, height: 40, channels: 3, background } })
    .png()
    .toBuffer()

const getLoadedWidth = (picture: Locator) =>
  picture.evaluate(async (image: HTMLImageElement) => {
    // Before decoding ends, `naturalWidth` may still be 0. A picture that can't be decoded makes
    // this throw.
    await image.decode()
    return image.naturalWidth
  })

/**
 * Reads the inline style of the root element, so the result is empty unless the program has set an
 * accent there.
 */
const getAccent = (page: Page) =>
  page.evaluate(() => document.documentElement.style.getPropertyValue('--primary-accent'))

test("a holiday greets, is restyled, and gives way to the user's own photo", async () => {
  // The day before Halloween, which is why the popover speaks of tomorrow while the greeting is
  // already up.
  const { page, popover, photo } = await openOn('2026-10-30')
  const greeting = page.getByRole('button', { name: 'Happy Halloween' })
  expect(await getLoadedWidth(photo)).toBe(2560)
  await greeting.click()
  await popover.getByText('Active now: Happy Halloween').waitFor()
  await popover.getByRole('button', { name: 'Auto Tomorrow Halloween', pressed: true }).waitFor()
  // Changes of style must not count as choosing another background, so the greeting has to survive
  // them.
  await popover.getByRole('radio', { name: 'Balanced' }).click()
  await popover.getByRole('radio', { name: 'Tint: None' }).click()
  await popover.getByRole('radio', { name: 'Vivid' }).click()
  expect(await greeting.isVisible()).toBe(true)

  await popover.getByRole('tab', { name: 'Custom Upload' }).click()
  await popover.getByRole('button', { name: 'Choose Image…' }).click()
  // The name says PNG but the content begins as a GIF does, so the refusal shows that the content
  // is examined.
  await chooseFile(page, 'Choose Background Image', 'fake.png', 'GIF89a')
  await popover.getByRole('alert').getByText('GIF images are not supported.').waitFor()
  await popover.getByRole('button', { name: 'Choose Image…' }).click()
  await chooseFile(page, 'Choose Background Image', 'Harbour.png', await makePhoto('teal'))
  await greeting.waitFor({ state: 'hidden' })

  // Photo and intensity must come back from storage: 64 is the width of the uploaded photo,
  // against 2560 for the holiday's.
  await page.reload()
  expect(await getLoadedWidth(photo)).toBe(64)
  expect(await page.locator('[data-has-bg]').getAttribute('data-bg-intensity')).toBe('vivid')

  // Back under the holiday, the photo is deleted without taking the holiday along.
  await page.getByRole('button', { name: 'Color Palette, Theme & Backgrounds' }).click()
  await popover.getByRole('tab', { name: 'Background' }).click()
  await popover.getByRole('tab', { name: 'Seasonal & Holiday' }).click()
  // Two clicks leave the switch as it was, but using it brings the holiday back in place of the
  // photo.
  await popover
    .getByRole('switch', { name: 'Automatic seasonal backgrounds on Home' })
    .click({ clickCount: 2 })
  await popover.getByRole('tab', { name: 'Custom Upload' }).click()
  await popover.getByRole('button', { name: 'Delete Harbour' }).click()
  await popover.getByText('Saved Uploads (0)').waitFor()
  expect(await greeting.isVisible()).toBe(true)
  // `exact` is needed because names otherwise match by part, and other buttons may contain the
  // word.
  await page.getByRole('button', { name: 'Hide', exact: true }).click()
  await page.locator('[data-has-bg=false]').waitFor()
  expect(await popover.count()).toBe(0)
})

test('a brand kit is built, dresses the window and its presentations, and gives way to a palette', async () => {
  const { page, popover, themeButton } = await openOn('2026-08-03')
  // Opens, closes and reopens the popover with the same button, to show that it toggles.
  await themeButton.click()
  await popover.waitFor()
  await themeButton.click()
  await popover.waitFor({ state: 'hidden' })
  await themeButton.click()
  await popover.getByRole('button', { name: 'Brand Kit Studio…' }).click()

  const studio = page.getByRole('dialog', { name: 'Brand Kit & Custom Palette Studio' })
  await studio.getByRole('textbox', { name: 'Brand / Client Name' }).fill('Acme')
  // Typed without "#" and in small letters; the accent checked below has both put right.
  await studio.getByRole('textbox', { name: 'Primary Color' }).fill('0b5a45')
  await studio.getByRole('textbox', { name: 'Export Footer Attribution' }).fill('For the board')
  await studio.getByRole('button', { name: 'Upload' }).click()
  // Leaving the file dialog must close it alone: the studio stays open and its upload button works
  // again.
  await page.getByRole('dialog', { name: 'Choose Brand Logo' }).press('Escape')
  await studio.getByRole('button', { name: 'Upload' }).click()
  // The width of 90 identifies this logo when it is loaded again in the presentation.
  await chooseFile(page, 'Choose Brand Logo', 'logo.svg', '<svg width="90" height="30"><circle r="9"/></svg>')
  await studio.getByText('Logo uploaded and verified locally.').waitFor()
  await studio.getByRole('button', { name: 'Save & Apply' }).click()
  await studio.getByText('Saved and applied "Acme".').waitFor()
  expect(await getAccent(page)).toBe('#0B5A45')

  // The kit has to outlast a reload before the presentation uses it.
  await page.reload()
  await page.getByRole('button', { name: 'Present Mode' }).click()
  const header = page.getByRole('region', { name: 'Brand' })
  await header.getByText('For the board').waitFor()
  const logo = header.getByRole('img', { name: 'Acme' })
  expect(await getLoadedWidth(logo)).toBe(90)
  expect(await getAccent(page)).toBe('#0B5A45')

  await themeButton.click()
  // While the kit is applied, the default palette must not appear as the chosen one.
  await popover.getByRole('button', { name: 'Default', pressed: false }).waitFor()
  await popover.getByRole('button', { name: 'Void Violet' }).click()
  // The light variant is expected because `openOn` asks for a light color scheme.
  expect(await getAccent(page)).toBe(getPaletteById('void-violet').light.primaryAccent)
  expect(await header.count()).toBe(0)
})

test('an insight gets a background of its own, and an upload that ends late reaches no other', async () => {
  const { page, popover, themeButton, photo } = await openOn('2026-08-03')
  await page.getByRole('button', { name: 'Open ZozorUD' }).click()
  await page.getByRole('button', { name: 'New SQL', exact: true }).click()
  await page.getByRole('region', { name: 'SQL Editor' }).getByRole('textbox').fill("SELECT 'a' AS k, 2 AS n")
  await page.keyboard.press('Control+Enter')
  await page.getByRole('button', { name: 'Visualize' }).click()
  const studio = page.getByRole('region', { name: 'Vuzuveru' })
  // The name becomes the label of the insight's tab, by which the test returns at the end.
  await studio.getByRole('textbox', { name: 'Insight name' }).fill('First')

  await themeButton.click()
  await popover.getByRole('tab', { name: 'Background' }).click()
  await popover.getByText('Insight Canvas Background').waitFor()
  expect(await popover.getByRole('radio', { name: 'Vivid' }).isDisabled()).toBe(true)
  await popover.getByRole('button', { name: 'Aurora' }).click()
  expect(await photo.getAttribute('src')).toContain('scenic-aurora')
  await popover.getByRole('tab', { name: 'Custom Upload' }).click()
  const drop = async (name: string, color: string) => {
    // The transfer has to be made inside the page, where `File` objects can be dropped. The bytes
    // cross over as a plain array of numbers.
    const dataTransfer = await page.evaluateHandle(
      ({ bytes, name }) => {
        const transfer = new DataTransfer()
        transfer.items.add(new File([new Uint8Array(bytes)], name))
        return transfer
      },
      { bytes: [...(await makePhoto(color))], name },
    )
    await popover.getByText('Drop an image here').dispatchEvent('drop', { dataTransfer })
  }
  await drop('Early.png', 'teal')
  await popover.getByText('Saved Uploads (1)').waitFor()
  // Kept to compare at the end, after the late upload has finished.
  const early = await photo.getAttribute('src')

  // The next file is read only when the test says so.
  await page.evaluate(() => {
    // Holds back each read until the window gets a "read" event. It is a `function`, not an arrow,
    // because `this` must be the reader that was called. Early.png is already saved by now and
    // isn't affected.
    const read = FileReader.prototype.readAsDataURL
    FileReader.prototype.readAsDataURL = function (blob) {
      window.addEventListener('read', () => read.call(this, blob))
    }
  })
  await drop('Late.png', 'plum')
  // Leaves the first insight while its upload is still waiting, and makes a second one from the
  // same query.
  await page.getByRole('tab', { name: 'ZozorUD' }).click()
  await page.getByRole('button', { name: 'Visualize' }).click()
  await themeButton.click()
  await popover.getByRole('tab', { name: 'Background' }).click()
  await popover.getByRole('tab', { name: 'Custom Upload' }).click()
  // Lets the upload end while the second insight is in front. The saved count of 2 proves that it
  // did end, so the missing background below isn't just a matter of waiting.
  await page.evaluate(() => window.dispatchEvent(new Event('read')))
  await popover.getByText('Saved Uploads (2)').waitFor()
  expect(await page.getByTestId('insight-background-surface').getAttribute('data-has-bg')).toBe('false')

  // The first insight keeps its early photo too: the late file was saved but applied to neither.
  await page.getByRole('tab', { name: 'First' }).click()
  expect(await photo.getAttribute('src')).toBe(early)
})
