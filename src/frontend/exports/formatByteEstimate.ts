import { formatBytes } from '@/frontend/schema/table/formatBytes'

export const formatByteEstimate = (bytes: number): string => `~${formatBytes(bytes)}`
