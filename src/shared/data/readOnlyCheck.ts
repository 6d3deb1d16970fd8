/**
 * A refusal has to carry its reason; a pass has none.
 */
export type ReadOnlyCheck = { ok: true } | { ok: false; reason: string }
