/*
 * Runs the studio store and the kit store together over a faked back end and a stubbed local
 * storage. Each test opens the studio through `openStudio`, acts through the store's methods, then
 * reads the draft, the banner, the active kit and the storage. The stores live in their modules,
 * so every opening loads them afresh.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { RequestTable } from '@/bridge/requestTable'
import { stubLocalStorage } from '@/frontend/shell/testing/testStorage'
import type { BrandKitProfile } from '@/shared/appearance/brandKit'
import { retypeColor } from './brandKitDraft'

const KEY = 'vorlund.activeBrandKit.v1'

const kit = (id: string): BrandKitProfile => ({
  id,
  name: id,
  logoAssetId: null,
  primaryHex: '#112233',
  accentHex: '#445566',
  showInPresentMode: true,
  stampExports: true,
  hideTessarelWatermark: true,
  createdAt: '',
  updatedAt: '',
})

afterEach(() => vi.unstubAllGlobals())

/** The studio, just opened on the kits "newest", "middle" and "oldest". */
const openStudio = async (activeId: string) => {
  // The kit store reads the active id while its module loads. The reset and the stubbed storage
  // must therefore come before the imports below, or a store from an earlier opening would answer.
  vi.resetModules()
  const storage = stubLocalStorage({ [KEY]: activeId })
  // Echoes the input over a full kit: an edited kit keeps its id, a new one becomes "saved".
  const save = vi.fn((input) => ({ ...kit('saved'), ...input }))
  const requests = new RequestTable()
  requests.handle('brandKit', {
    list: () => ['newest', 'middle', 'oldest'].map(kit),
    save,
    // "locked" is refused by a reply, not by an exception.
    delete: (id) => ({ ok: id !== 'locked' }),
  })
  const { answerPageWith } = await import('@/frontend/shell/testing/testBackEnd')
  answerPageWith(requests)
  const kits = (await import('@/frontend/appearance/brandKitStore')).useBrandKitStore.getState
  const studio = (await import('./studioStore')).useStudioStore.getState
  // `followProfiles` starts a load but doesn't hand out its promise, so a second load is awaited
  // to have the list in place.
  const close = studio().followProfiles()
  await kits().loadProfiles()
  return { studio, kits, storage, save, close }
}

test('the studio opens on the active kit; an active kit that is gone is forgotten', async () => {
  // The blanks around the stored id are trimmed when the store reads it.
  expect((await openStudio(' oldest ')).studio().draft.id).toBe('oldest')
  const { studio, kits, storage } = await openStudio('gone')
  expect(studio().draft.id).toBe('newest')
  expect([kits().activeProfileId, storage.has(KEY)]).toEqual([null, false])
})

test.each([{ name: 'Begun' }, { logoAssetId: 'logo' }])(
  'a new kit with %j outlives closing, and the deletion of another',
  async (begun) => {
    const { studio, close } = await openStudio('oldest')
    studio().startNewProfile()
    studio().edit(begun)
    close()
    // Reopening settles the selection again, and so does the deletion below, which changes the
    // list. The draft has no id, so only its name or logo keeps it.
    studio().followProfiles()
    await studio().handleDeleteProfile(kit('middle'))
    expect(studio().draft).toMatchObject(begun)
    expect(studio().draft.id).toBeUndefined()
  },
)

test('deleting the edited kit brings the newest; deleting the active one lifts it', async () => {
  const { studio, kits, storage } = await openStudio('oldest')
  studio().selectProfile(kit('middle'))
  await studio().handleDeleteProfile(kit('middle'))
  // "oldest" is still active here, yet the first kit of the list is shown.
  expect(studio()).toMatchObject({ draft: { id: 'newest' }, banner: { text: 'Deleted "middle".' } })
  await studio().handleDeleteProfile(kit('locked'))
  expect(studio().banner).toEqual({ kind: 'error', text: 'Could not delete Brand Kit.' })
  expect(storage.get(KEY)).toBe('oldest')
  await studio().handleDeleteProfile(kit('oldest'))
  expect([kits().activeProfileId, storage.has(KEY)]).toEqual([null, false])
})

test('a half-typed colour or a failed save changes nothing; a good save applies the kit', async () => {
  const { studio, kits, save } = await openStudio('oldest')
  const type = (text: string) => studio().edit({ primary: retypeColor(studio().draft.primary, text) })
  studio().selectProfile(kit('middle'))
  type('ab')
  await studio().handleSave()
  expect(studio().banner?.text).toMatch(/^Please enter valid 6-digit hex color codes/)
  expect(save).not.toHaveBeenCalled()

  type('abc')
  // Fails once only, so the second save below goes through with the same draft.
  save.mockRejectedValueOnce(new Error('The disk is full.'))
  await studio().handleSave()
  expect(studio()).toMatchObject({ saving: false, banner: { kind: 'error', text: 'The disk is full.' } })
  expect(kits().activeProfileId).toBe('oldest')

  await studio().handleSave()
  expect(kits().getEffectiveActiveProfile()).toMatchObject({ id: 'middle', primaryHex: '#AABBCC' })
  // The saved kit moves to the front and isn't listed twice.
  expect(kits().profiles.map(({ id }) => id)).toEqual(['middle', 'newest', 'oldest'])
})
