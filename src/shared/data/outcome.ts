/** An expected failure is a value that says what went wrong. */
export type Outcome = { ok: true } | { ok: false; error: string }
