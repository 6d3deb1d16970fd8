/*
 * Checks the map of an insight: its outline, the view that is kept between visits, the pins, and
 * the online streets that need consent. An insight is saved through the program, the page is
 * reloaded and the map is opened like any saved one, so each test begins with a drawn map. The
 * view lives in the page's local storage, apart from the insight, and many checks read it there
 * after a click or a key. Requests for streets are intercepted, which lets the tests count them
 * and make them fail.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import type { MapConfig } from '@/shared/insights/mapConfig'
import { STREET_TILES_ORIGIN } from '@/shared/insights/streetTiles'
import { shareWindow } from './support/window'

const { openDatabase } = shareWindow()

/**
 * Each row has its purpose. Aloha carries markup that must appear as plain text, Loop and Pier lie
 * close together, and Savanna is the only shop in Chad. Lost has an unknown country and a latitude
 * of 91, beyond the limit of 90.
 */
const SHOPS = `
  CREATE TABLE Shops (Name, Country, Latitude REAL, Longitude REAL, Sales INTEGER);
  INSERT INTO Shops VALUES
    ('<b>Aloha</b>', 'USA', 21.307, -157.858, 10), ('Loop', 'USA', 41.88, -87.63, 20),
    ('Pier', 'USA', 41.89, -87.6, 30), ('Savanna', 'Chad', 15, 19, 40), ('Lost', 'Atlantis', 91, 0, 50)`

const PINS: MapConfig = { mode: 'clusters', latField: 'Latitude', lonField: 'Longitude' }

const showSavedMap = async (page: Page) => {
  await page.reload()
  await page
    .getByRole('navigation', { name: 'Workspace' })
    .getByRole('button', { name: 'Shop', exact: true })
    .click()
  await page.getByRole('button', { name: 'Our shops' }).first().dblclick()
  // The image appears when the map is drawn. Keys and clicks sent earlier could go astray.
  await page.getByRole('application').getByRole('img').waitFor()
}

/** The insight has a filter for shops in the United States, which is switched off. */
const openMap = async (mapConfig: MapConfig) => {
  const page = await openDatabase(SHOPS)
  await page.evaluate(async (mapConfig) => {
    const [{ id: connectionId = '' } = {}] = await window.workbench.connections.list()
    await window.workbench.insights.save({
      connectionId,
      name: 'Our shops',
      visualType: 'geo_points',
      source: { kind: 'sql', sql: 'SELECT * FROM Shops' },
      encoding: { x: { field: 'Name' }, y: [{ field: 'Sales' }] },
      filters: [{ id: 'us', field: 'Country', operator: 'in', values: ['USA'], enabled: false }],
      mapConfig,
    })
  }, mapConfig)
  await showSavedMap(page)
  return {
    page,
    map: page.getByRole('application'),
    button: (name: string) => page.getByRole('button', { name, exact: true }),
    // Takes the first stored view without looking at its key, which suffices while a test keeps
    // the view of one insight. Gives undefined when nothing is stored.
    storedView: () =>
      page.evaluate(() => {
        const stored: Record<string, Pick<MapConfig, 'viewport'>> = JSON.parse(
          localStorage.getItem('vorlund.mapViewports.v1') ?? '{}',
        )
        return Object.values(stored)[0]?.viewport
      }),
  }
}

test('a country is zoomed to by a click, and the view is kept without asking for a save', async () => {
  const { page, map, button, storedView } = await openMap({
    mode: 'choropleth',
    viewport: { zoom: 4, center: [19, -18] },
  })
  // The unmatched one is Lost, whose Atlantis is no country that the map knows.
  await button('1 unmatched').click()
  await page.getByText('Unrecognized country').waitFor()
  await page.keyboard.press('Escape')

  await map.hover()
  await map.getByText('Records').waitFor()
  // A click without a position goes to the middle of the map, so the viewport given above has to
  // place Chad there.
  await map.click()
  await expect.poll(storedView).toMatchObject({ focusedRegion: 'Chad', outline: 'world' })
  // Clicking the name of the focused country releases it, and the stored view disappears instead
  // of being kept with default values.
  await button('Chad').click()
  await expect.poll(storedView).toBeUndefined()

  await map.hover()
  await page.mouse.wheel(0, -1000)
  await expect.poll(storedView).toMatchObject({ zoom: expect.any(Number) })
  await button('Save').waitFor()
})

test('a map whose rows change country leaves the old view behind', async () => {
  const { page, map, button, storedView } = await openMap({
    ...PINS,
    locationField: 'Name',
    locationRole: 'city',
  })
  await map.press('+')
  await map.press('ArrowLeft')
  await showSavedMap(page)
  await button('Zoom in').click()
  // One step multiplies the zoom by 1.45. The key before the reload and the button after it give
  // 1.45 times 1.45, about 2.1, so the view was taken up again and not started afresh. The centre
  // comes from the arrow key.
  expect(await storedView()).toMatchObject({
    zoom: 2.1,
    center: [expect.any(Number), expect.any(Number)],
    outline: 'world',
  })

  await page
    .getByRole('region', { name: 'Filters' })
    .getByRole('button', { name: /^Country/ })
    .click()
  // With the filter on, only shops in the United States remain and the map changes its outline.
  // One step then gives 1.45, as from an untouched view, not a multiple of the old 2.1.
  await page.getByRole('checkbox', { name: 'Active' }).check()
  await page.keyboard.press('Escape')
  await map.getByRole('img', { name: 'Map of the United States' }).waitFor()
  await button('Zoom in').click()
  expect(await storedView()).toEqual({ zoom: 1.45, outline: 'us' })
})

test('a view that was stored for the other outline is not applied', async () => {
  const { button, storedView } = await openMap({
    ...PINS,
    viewport: { zoom: 4, center: [-90, 40], outline: 'us' },
  })
  await button('Zoom in').click()
  // The rows lie in several countries, so the world is shown and the view made for the United
  // States is ignored. Had it been applied, one step from 4 would give 5.8.
  expect(await storedView()).toEqual({ zoom: 1.45, outline: 'world' })
})

test('a pin in Honolulu lies in its inset, and tells its true place', async () => {
  const { page, map } = await openMap({
    ...PINS,
    scope: 'us',
    viewport: { zoom: 2, center: [-107.8, 30.19] },
  })
  const { width = 0, height = 0 } = (await map.boundingBox()) ?? {}
  // The map stands a little beside the middle.
  const position = { x: width * 0.46, y: height * 0.475 }
  await map.hover({ position })
  // The pin is drawn in the inset, but the coordinates shown are those of the table. Pins show
  // four decimals and the heatmap below three, which tells the two readouts apart.
  await map.getByText('21.3070° N, 157.8580° W').waitFor()
  await map.getByText('<b>Aloha</b>').waitFor()

  await page.getByRole('radio', { name: 'Heatmap' }).click()
  await map.hover({ position })
  await map.getByText('21.307° N, 157.858° W').waitFor()
})

test('streets are fetched only after consent, and give way to the outline when they fail', async () => {
  const { page, map, button, storedView } = await openMap({
    ...PINS,
    viewport: { streetZoom: 9, streetCenter: [-157.858, 21.307] },
  })
  const asked: string[] = []
  let isReachable = true
  await page.route(`${STREET_TILES_ORIGIN}/**`, (route) => {
    asked.push(new URL(route.request().url()).pathname)
    // An empty style names no sources, so the map has nothing further to fetch and the list holds
    // requests for styles alone.
    return isReachable ? route.fulfill({ json: { version: 8, sources: {}, layers: [] } }) : route.abort()
  })

  await button('Street Tiles (Online)').click()
  await button('Stay Offline').click()
  await button('Street Tiles (Online)').click()
  // Asking, declining and asking again must not cause a request. Only the consent on the next line
  // may.
  expect(asked).toEqual([])
  await button('Enable Street Tiles').click()
  const streets = page.getByRole('region', { name: 'Map', exact: true })
  // The hover is repeated with each attempt, because the pin may not be there at the first. The
  // street view is centred on Honolulu, so the pin lies in the middle.
  await expect.poll(() => streets.hover().then(() => page.getByText('<b>Aloha</b>').count())).toBe(1)
  await button('Zoom out').click()
  await expect.poll(storedView).toMatchObject({ streetZoom: 8 })

  isReachable = false
  // Changing the scheme makes the map ask for its dark style, which can no longer be reached.
  await page.emulateMedia({ colorScheme: 'dark' })
  await page
    .getByText(/^Street tiles unavailable \(Unable to load online street tiles .+\) — showing Offline/)
    .waitFor()
  await map.getByRole('img').waitFor()
  // The first request follows the consent and the second the change of scheme. The third is a try
  // with the light style after the dark one failed, before the map gives way to the outline.
  expect(asked).toEqual(['/styles/positron', '/styles/dark', '/styles/positron'])
  await button('Keep Offline').click()
  await button('Street Tiles (Online)').waitFor()
})

test('a map that was saved with streets asks for none, and neither does its tile without consent', async () => {
  const { page, map, button } = await openMap({ ...PINS, basemap: 'online_street' })
  const asked: string[] = []
  await page.route(`${STREET_TILES_ORIGIN}/**`, (route) => {
    asked.push(route.request().url())
    return route.fulfill({ json: { version: 8, sources: {}, layers: [] } })
  })
  // The map was already shown once before requests were being recorded. Opening it again makes
  // sure that a request at opening would be noticed.
  await showSavedMap(page)

  await button('New').click()
  await page.getByRole('menuitem', { name: 'New Dashboard' }).click()
  await page
    .getByRole('button', { name: /^Add.* Tile/ })
    .first()
    .click()
  await page.getByRole('dialog').getByRole('button', { name: 'Our shops' }).click()
  await page.keyboard.press('Escape')
  // From here on the map is the one in the dashboard tile, which has to start with the outline
  // although the insight was saved with streets.
  await map.getByRole('img').waitFor()
  await button('Street Tiles (Online)').click()
  await button('Stay Offline').click()
  await button('Street Tiles (Online)').click()
  expect(asked).toEqual([])
  await button('Enable Street Tiles').click()
  await expect.poll(() => asked.length).toBe(1)
  await button('Use Offline Vector').click()
  await map.getByRole('img').waitFor()
})
