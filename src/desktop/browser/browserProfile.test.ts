/*
 * Runs `prepareProfile` on a real temporary folder, made anew for each test, with preferences it
 * can't use and a folder it can't make.
 */
import { mkdir, mkdtemp, readFile, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, it } from 'vitest'
import { prepareProfile } from './browserProfile'

let profile: string

beforeEach(async () => {
  profile = await mkdtemp(join(tmpdir(), 'profile-'))
})

afterEach(() => rm(profile, { recursive: true }))

// `null` parses but gives way to `{}`. The bare 3 and the two objects parse too, yet hold no
// placement under the app's name, hence `false`.
it.each(['', 'null', '3', '{"browser":3}', '{"browser":{"app_window_placement":"x"}}'])(
  'starts anew from damaged preferences: %s',
  async (damaged) => {
    const file = join(profile, 'Default/Preferences')
    await mkdir(join(profile, 'Default'))
    await writeFile(file, damaged)
    expect(await prepareProfile(profile, 'http://127.0.0.1:20000/opening')).toBe(false)
    expect(JSON.parse(await readFile(file, 'utf8'))).toMatchObject({ translate: { enabled: false } })
  },
)

it('names a profile that cannot be written', async () => {
  // A plain file stands where the `Default` folder belongs.
  await writeFile(join(profile, 'Default'), '')
  await expect(prepareProfile(profile, 'http://127.0.0.1:20000/opening')).rejects.toThrow(
    /Default can't be written\. Make it a folder/,
  )
})
