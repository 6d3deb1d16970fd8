/*
 * Saves the draft of a session, in front or parked, and brings the store in line with what was
 * stored. A save marks the draft as sent, waits for the back end, adopts the saved record, moves
 * the session to its saved key, and then updates tiles, the saved list and the library. The user
 * can go on editing meanwhile, so each step looks the session up again by its homeId instead of
 * writing back the earlier copy.
 */
import { keepWithinReach, useFederationStore } from '@/frontend/federation/federationStore'
import { useLibraryStore } from '@/frontend/library/libraryStore'
import { workbench } from '@/frontend/shell/workbench'
import { extractFederationSessionId } from '@/shared/federation/federationConnectionId'
import type { InsightRecord, InsightRecordInput } from '@/shared/insights/insightRecord'
import type { Turns } from '@/shared/turns'
import type { GetInsights, SetInsights } from './actionGroup'
import type { InsightSession } from './insightSession'
import type { InsightsState } from './insightsState'
import { markEdited } from './markEdited'
import type { SavedList } from './savedList'
import { changeHome, findHome, withoutSession } from './sessions'
import { linkToTile, passOnToTiles } from './syncTiles'

export const createSaveDraft = (set: SetInsights, get: GetInsights, savedList: SavedList, inTurn: Turns) => {
  // The latest save of each session, for saveFirstVisual to wait on.
  const saves = new Map<string, Promise<unknown>>()

  const save = async (homeId: string): Promise<InsightRecord | null> => {
    const session = findHome(get(), homeId)
    if (!session) return null
    // The draft as sent is the base that later edits are measured against. Changes that aren't the
    // user's own are applied to it too, by changeUnedited.
    set((state) => changeHome(state, homeId, () => ({ sent: session.draft })))
    await keepWithinReach(session.draft.connectionId)
    const saved = await workbench.insights.save(inputOf(session))
    // The new id and the new key arrive in one update, so no reader sees a saved session under its
    // old key.
    set((state) => {
      const adopted = changeHome(state, homeId, (home) => adoptSaved(home, session.draft, saved))
      return { ...adopted, ...moveToSavedKey({ ...state, ...adopted }, homeId, saved.id) }
    })
    set((state) => linkToTile(state, session.draft, saved))
    set((state) => passOnToTiles(state, saved))
    await savedList.add(saved)
    const sandboxId = extractFederationSessionId(saved.connectionId)
    if (sandboxId) await useFederationStore.getState().refreshSandboxArtifacts(sandboxId)
    useLibraryStore.getState().recordItemAccess(saved.connectionId, 'insights', saved.id)
    return saved
  }

  /** The second save of a new insight needs the id that the first one brings, and a save the name of a rename. */
  const saveInTurn = inTurn(save)

  const saveDraft = async (homeId = get().homeId): Promise<InsightRecord | null> => {
    const own = saveInTurn(homeId)
    saves.set(homeId, own)
    try {
      return await own
    } finally {
      // A later save may have taken this place by now, and its entry has to stay.
      if (saves.get(homeId) === own) saves.delete(homeId)
    }
  }

  /** The user may have saved before there were rows, or be saving now. Their edits since are left to them. */
  const saveFirstVisual = async (homeId: string): Promise<void> => {
    // A failure here belongs to whoever asked for that save, so it is swallowed.
    await saves.get(homeId)?.catch(() => {})
    const { activeInsightId = null, dirty } = findHome(get(), homeId) ?? {}
    if (activeInsightId === null || dirty) return
    // If this save fails, the session counts as unsaved, so the visual isn't taken for stored.
    await saveDraft(homeId).catch(() => set((state) => changeHome(state, homeId, () => ({ dirty: true }))))
  }
  return { saveDraft, saveFirstVisual }
}

const inputOf = ({ draft, activeInsightId }: InsightSession): InsightRecordInput => {
  const { id: _, schemaVersion, createdAt, updatedAt, ...content } = draft
  const name = draft.name.trim() || 'Untitled Insight'
  // A first save sends no id; later ones send the id adopted from it.
  return { ...content, name, ...(activeInsightId !== null && { id: activeInsightId }) }
}

/** What the user changed while it was being saved stays in the draft, unsaved. */
const adoptSaved = (session: InsightSession, draftBefore: InsightRecord, saved: InsightRecord) => {
  const { id, createdAt, updatedAt } = saved
  const adopted = { activeInsightId: id, sent: null }
  // Compared by identity: the same object means that nothing changed during the save.
  if (session.draft === draftBefore) return { ...adopted, draft: saved, dirty: false, untouched: null }
  const adopt = (draft: InsightRecord) => ({ ...draft, id, createdAt, updatedAt })
  // The sent draft is the clean starting point. A name changed to "Goals 2" and back during the
  // save gives a new object with equal content, so markEdited leaves the session clean.
  const before = { draft: adopt(session.sent ?? saved), dirty: false, untouched: null }
  return { ...adopted, ...markEdited(before, adopt(session.draft)) }
}

/** From its first save on, an insight has its id as its key. */
const moveToSavedKey = (state: InsightsState, homeId: string, savedId: string): Partial<InsightsState> => {
  // The session in front isn't looked up among the parked ones; its key is activeSessionKey.
  if (state.homeId === homeId) {
    const { activeSessionKey: from } = state
    return from === null || from === savedId
      ? {}
      : { activeSessionKey: savedId, lastMove: { from, to: savedId } }
  }
  const entry = Object.entries(state.sessions).find(([, session]) => session.homeId === homeId)
  // The tab may have been closed during the save, or already have the right key.
  if (!entry || entry[0] === savedId) return {}
  const [from, session] = entry
  return {
    sessions: { ...withoutSession(state.sessions, from), [savedId]: session },
    lastMove: { from, to: savedId },
  }
}
