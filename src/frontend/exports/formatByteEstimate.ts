/*
 * Marks a formatted byte count as approximate with a leading tilde.
 */
import { formatBytes } from '@/shared/counts'

export const formatByteEstimate = (bytes: number): string => `~${formatBytes(bytes)}`
