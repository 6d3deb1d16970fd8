const BATCH_LENGTH = 65_536

/** Joins short texts, so that a million lines don't become a million writes. */
export function* inBatches(texts: Iterable<string>): Generator<string> {
  let batch = ''
  for (const text of texts) {
    batch += text
    if (batch.length < BATCH_LENGTH) continue
    yield batch
    batch = ''
  }
  if (batch) yield batch
}
