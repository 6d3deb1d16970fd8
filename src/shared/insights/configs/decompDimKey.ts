import type { DateBucket } from '@/shared/insights/dateBucket'

/** Two entries with the same key are one dimension of the tree. */
export const decompDimKey = (field: string, dateBucket?: DateBucket): string =>
  `${field}::${dateBucket || 'raw'}`
