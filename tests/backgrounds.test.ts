import { mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { getCustomBackgroundUrl, toServedAddress } from '@/shared/appearance/backgroundAddress'
import { shareBrowser, skipOnboarding } from './support/browser'
import { makeFolder, READY, startProgram } from './support/program'

const browser = shareBrowser()

const ID = '0f8fad5b-d9cb-469f-a165-70867728950e'
const WITHOUT_FILE = '7c9e6679-7425-40de-944b-e07fc1f90ae7'
const FOLDER = 'a3bb189e-8bf9-3888-9912-ace4e6543002'

test("the user's own background images are served, and nothing else from their folder", async () => {
  const configFolder = makeFolder()
  const backgrounds = join(configFolder, 'Tessarel/vorlund/backgrounds')
  mkdirSync(join(backgrounds, `${FOLDER}.jpg`), { recursive: true })
  writeFileSync(join(backgrounds, 'notes.jpg'), '')
  const page = await browser().newPage({ viewport: { width: 60, height: 40 } })
  await skipOnboarding(page)
  const jpeg = await page.screenshot({ type: 'jpeg' })
  writeFileSync(join(backgrounds, `${ID}.jpg`), jpeg)
  await page.goto(await startProgram({ configFolder }).waitFor(READY))

  const fetchAll = (addresses: string[]) =>
    page.evaluate(
      (all) =>
        Promise.all(
          all.map(async (address) => {
            const reply = await fetch(address)
            if (!reply.ok) return `${reply.status} ${await reply.text()}`
            return `${reply.headers.get('content-type')} ${(await reply.blob()).size}`
          }),
        ),
      addresses,
    )

  const good = [`${ID}.jpg`, ID, `${ID.toUpperCase()}.JPG`, `/${ID}.jpg`]
  const served = good.map((name) => toServedAddress(`tessarel-bg://custom/${name}`))
  expect(await fetchAll(served)).toEqual(good.map(() => `image/jpeg ${jpeg.length}`))

  const bad = [
    `/backgrounds/other/${ID}.jpg`,
    `/backgrounds/custom/x%2F${ID}.jpg`,
    `/backgrounds/custom/..%2Fbackgrounds%2F${ID}.jpg`,
    `/backgrounds/custom/${WITHOUT_FILE}.jpg`,
    `/backgrounds/custom/${FOLDER}.jpg`,
    '/backgrounds/custom/notes.jpg',
    '/backgrounds/custom/%zz',
    '/backgrounds/custom/',
    // An id out of a project file.
    toServedAddress(getCustomBackgroundUrl('../../index.html?')),
  ]
  expect(await fetchAll(bad)).toEqual(bad.map(() => '404 Not Found'))
})
