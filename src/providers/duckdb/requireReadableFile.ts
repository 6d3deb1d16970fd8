import { open } from 'node:fs/promises'
import { readErrorCode } from '@/shared/errorCode'

const explainOpenError = (error: unknown): unknown => {
  switch (readErrorCode(error)) {
    case 'EBUSY':
      return new Error('Another program has the file open. Close it there, then try again.')
    case 'EACCES':
    case 'EPERM':
      return new Error('The file can not be read. Close it in other programs and check that you may read it.')
    default:
      return error
  }
}

/** Says in plain words why a file that exists holds nothing to read. */
export const requireReadableFile = async (path: string): Promise<void> => {
  const file = await open(path).catch((error) => {
    throw explainOpenError(error)
  })
  const stat = await file.stat().finally(() => file.close())
  if (stat.isDirectory()) throw new Error('This is a folder. Choose the file in it.')
  if (stat.size === 0) throw new Error('The file is empty.')
}
