import type { SamplePack } from './samplePack'
import { SALES_DB_SAMPLE_PACK } from './zozorUd/salesPack'

/** In the order of the Sample Library. */
export const getAllSamplePacks = (): SamplePack[] => [SALES_DB_SAMPLE_PACK]

export const findSamplePack = (idOrSlugOrConnectionId: string): SamplePack | undefined => {
  const wanted = idOrSlugOrConnectionId.trim()
  return getAllSamplePacks().find(({ id, slug, connectionId }) => [id, slug, connectionId].includes(wanted))
}
