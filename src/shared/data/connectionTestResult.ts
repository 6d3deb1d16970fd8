/*
 * The latency is there on success and failure alike, the server's version only on success.
 */
import type { Failure } from '@/shared/outcome'

export type ConnectionTestResult = { latencyMs: number } & ({ ok: true; serverVersion: string } | Failure)
