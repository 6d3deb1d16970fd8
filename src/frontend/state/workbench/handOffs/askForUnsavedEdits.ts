import { workbench } from '@/frontend/shell/workbench'
import { confirm } from '@/frontend/ui/overlay/confirm'
import type { WorksheetSummary } from '@/shared/worksheets/worksheetSummary'

type Asked = Pick<WorksheetSummary, 'id' | 'name'>

/** Who opens a worksheet twice is asked once. */
const questions = new Map<string, Promise<boolean>>()

const ask = async ({ id, name }: Asked): Promise<boolean> => {
  const editedAt = await workbench.worksheets.findUnsavedEdits(id)
  if (!editedAt) return false
  const time = new Date(editedAt).toLocaleString(undefined, { dateStyle: 'medium', timeStyle: 'short' })
  return confirm({
    title: `Open "${name}" with its unsaved edits?`,
    text: `The edits of ${time} were never saved. Without them it opens as last saved, and your next change takes their place.`,
    confirm: 'Open with Edits',
    cancel: 'Open as Saved',
  })
}

/** Whether a saved worksheet opens with the edits that a crash has kept from being saved. */
export const askForUnsavedEdits = (worksheet: Asked): Promise<boolean> => {
  const asked = questions.get(worksheet.id) ?? ask(worksheet).finally(() => questions.delete(worksheet.id))
  questions.set(worksheet.id, asked)
  return asked
}
