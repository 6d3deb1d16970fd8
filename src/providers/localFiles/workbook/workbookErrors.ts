import { open } from 'node:fs/promises'
import { extractErrorMessage } from '@/shared/errorMessage'

/** The file isn't damaged, but has a format that can't be read here. */
export class WorkbookFormatError extends Error {
  constructor(message = 'This is no Excel workbook. Save it as .xlsx, then open that one.') {
    super(message)
  }
}

const ZIP_START = 0x04034b50
const OLD_FORMAT_START = 0xe011cfd0

/** A workbook with a password begins like one of the old format. */
export const requireWorkbookFormat = async (path: string): Promise<void> => {
  const file = await open(path)
  const { buffer } = await file.read(Buffer.alloc(4), 0, 4, 0).finally(() => file.close())
  const start = buffer.readUInt32LE()
  if (start === OLD_FORMAT_START) {
    throw new WorkbookFormatError(
      'The workbook has a password or the old .xls format. Save it as .xlsx without a password, then open that one.',
    )
  }
  if (start !== ZIP_START) throw new WorkbookFormatError()
}

/** Damage shows in many ways, all of which mean the same to the user. */
export const explainWorkbookError = (error: unknown): Error => {
  if (error instanceof Error && (error instanceof WorkbookFormatError || 'syscall' in error)) return error
  return new Error(
    `The workbook is damaged. Open and save it in Excel, then try again. (${extractErrorMessage(error)})`,
    {
      cause: error,
    },
  )
}
