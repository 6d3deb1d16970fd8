import { createTurns, type Turns } from '@/shared/turns'

const turns = new Map<string, Turns>()

/**
 * For whatever reads or writes a stored worksheet. A large one is written for seconds: who opens, renames or deletes it
 * meanwhile means what is being written, and a save discards only the drafts before it.
 */
export const inWorksheetTurn = <T>(id: string, act: () => Promise<T>): Promise<T> => {
  const inTurn = turns.get(id) ?? createTurns()
  turns.set(id, inTurn)
  return inTurn(act)()
}
