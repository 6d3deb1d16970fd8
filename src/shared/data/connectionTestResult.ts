export type ConnectionTestResult =
  { ok: true; latencyMs: number; serverVersion: string } | { ok: false; latencyMs: number; error: string }
