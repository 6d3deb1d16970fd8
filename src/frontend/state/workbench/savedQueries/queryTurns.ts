import { createTurns } from '@/shared/turns'

/** For whatever changes saved queries: a save needs the id and the name that the change before it brings. */
export const inQueryTurn = createTurns()

/** Who asks for a query's name has to know first whether it is getting one. */
export const awaitQueryChanges = inQueryTurn(async () => {})
