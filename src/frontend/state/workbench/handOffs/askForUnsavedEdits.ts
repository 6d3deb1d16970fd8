import { workbench } from '@/frontend/shell/workbench'
import { type Answer, ask } from '@/frontend/ui/overlay/confirm'
import { inWorksheetTurn } from '@/frontend/worksheets/worksheetTurns'
import type { WorksheetSummary } from '@/shared/worksheets/worksheetSummary'

type Asked = Pick<WorksheetSummary, 'id' | 'name'>

/** Who opens a worksheet twice is asked once. */
const questions = new Map<string, Promise<Answer>>()

const askOnce = async ({ id, name }: Asked): Promise<Answer> => {
  const editedAt = await inWorksheetTurn(id, () => workbench.worksheets.findUnsavedEdits(id))
  if (!editedAt) return 'other'
  const time = new Date(editedAt).toLocaleString(undefined, { dateStyle: 'medium', timeStyle: 'short' })
  return ask({
    title: `Open "${name}" with its unsaved edits?`,
    text: `The edits of ${time} were never saved. Without them it opens as last saved, and your next change takes their place.`,
    confirm: 'Open with Edits',
    other: 'Open as Saved',
  })
}

/** Whether a saved worksheet opens with the edits that a crash has kept from being saved; undefined: not at all. */
export const askForUnsavedEdits = async (worksheet: Asked): Promise<boolean | undefined> => {
  const { id } = worksheet
  const asked = questions.get(id) ?? askOnce(worksheet).finally(() => questions.delete(id))
  questions.set(id, asked)
  const answer = await asked
  return answer === false ? undefined : answer === true
}
