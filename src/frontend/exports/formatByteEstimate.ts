import { formatBytes } from '@/frontend/common/formatBytes'

export const formatByteEstimate = (bytes: number): string => `~${formatBytes(bytes)}`
