import { inBatches } from './inBatches'
import { replaceFile } from './replaceFile'

/** Writes texts one after the other as they are made. Other requests are answered meanwhile. */
export const writeStreamText = (filePath: string, texts: Iterable<string>): Promise<number> =>
  replaceFile(filePath, async (file) => {
    for (const batch of inBatches(texts)) await file.appendFile(batch)
  })
