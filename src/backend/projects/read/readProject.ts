import { sealLists } from '@/backend/projects/format/sealedPayload'
import { seal } from '@/backend/worksheets/sealedWorkbook'
import { readAndValidateProjectFile } from './readProjectFile'

/** For the program itself, which only passes on what may be large. */
export const readProject = async (path: string) => {
  const file = await readAndValidateProjectFile(path)
  if (!file.ok) return file
  const { payload, ...envelope } = file.project
  const worksheets = payload.worksheets.map(seal)
  return { ...file, project: { ...envelope, payload: sealLists({ ...payload, worksheets }) } }
}
