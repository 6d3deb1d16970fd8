/** An expected failure is a value that says what went wrong. */
export interface Failure {
  ok: false
  error: string
}

/** The user closed the dialog without a choice. */
export interface Canceled {
  ok: false
  canceled: true
}

export type Outcome = { ok: true } | Failure
