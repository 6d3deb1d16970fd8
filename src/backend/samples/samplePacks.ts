import { CAMPUSCORE_LEARNING_PACK } from './packs/campusCore/pack'
import { CRESTLINE_PACK } from './packs/crestline/pack'
import { FORGEWORKS_PACK } from './packs/forgeWorks/pack'
import { FREIGHTPULSE_PACK } from './packs/freightPulse/pack'
import { GRIDNOVA_ENERGY_PACK } from './packs/gridNova/pack'
import { MERIDIAN_BANK_PACK } from './packs/meridianBank/pack'
import { PEOPLEGRID_HR_PACK } from './packs/peopleGrid/pack'
import { SHIELDPOINT_INSURANCE_PACK } from './packs/shieldPoint/pack'
import type { QuickFile, SamplePack } from './samplePack'
import { SALES_DB_SAMPLE_PACK } from './zozorUd/salesPack'

const FINANCE_SAMPLE_PACKS = [MERIDIAN_BANK_PACK, SHIELDPOINT_INSURANCE_PACK, PEOPLEGRID_HR_PACK]
const OPERATIONS_SAMPLE_PACKS = [FORGEWORKS_PACK, FREIGHTPULSE_PACK, CRESTLINE_PACK]
const HEALTH_ENERGY_ED_SAMPLE_PACKS = [GRIDNOVA_ENERGY_PACK, CAMPUSCORE_LEARNING_PACK]

/** In the order of the Sample Library. */
export const getAllSamplePacks = (): SamplePack[] =>
  [
    SALES_DB_SAMPLE_PACK,
    ...FINANCE_SAMPLE_PACKS,
    ...OPERATIONS_SAMPLE_PACKS,
    ...HEALTH_ENERGY_ED_SAMPLE_PACKS,
  ].sort(
    (a, b) =>
      Number(b.featured) - Number(a.featured) ||
      a.featuredOrder - b.featuredOrder ||
      a.name.localeCompare(b.name),
  )

export const findSamplePack = (idOrSlugOrConnectionId: string): SamplePack | undefined => {
  const wanted = idOrSlugOrConnectionId.trim()
  return getAllSamplePacks().find(({ id, slug, connectionId }) => [id, slug, connectionId].includes(wanted))
}

export const findQuickFile = (id: string): { pack: SamplePack; file: QuickFile } | undefined =>
  getAllSamplePacks()
    .flatMap((pack) => pack.quickFiles.map((file) => ({ pack, file })))
    .find(({ file }) => id === file.connectionId || id === file.alias)
