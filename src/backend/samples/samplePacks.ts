/*
 * Holds the list of sample packs and finds a pack or a quick file by one of its names. Both
 * searches go through getAllSamplePacks, so the first match in library order wins. The packs are
 * shared objects, while the array around them is new on each call, so sorting it leaves the group
 * lists as they are.
 */
import { ATTRIBUTION_HUB_PACK } from './packs/attributionHub/pack'
import { CAMPUSCORE_LEARNING_PACK } from './packs/campusCore/pack'
import { CAREBRIDGE_HEALTH_PACK } from './packs/careBridge/pack'
import { CLOUDSCALE_SAAS_PACK } from './packs/cloudScale/pack'
import { CRESTLINE_PACK } from './packs/crestline/pack'
import { FORGEWORKS_PACK } from './packs/forgeWorks/pack'
import { FREIGHTPULSE_PACK } from './packs/freightPulse/pack'
import { GRIDNOVA_ENERGY_PACK } from './packs/gridNova/pack'
import { HARBORSTAY_PACK } from './packs/harborStay/pack'
import { MERIDIAN_BANK_PACK } from './packs/meridianBank/pack'
import { PEOPLEGRID_HR_PACK } from './packs/peopleGrid/pack'
import { RETAIL_PULSE_PACK } from './packs/retailPulse/pack'
import { SHIELDPOINT_INSURANCE_PACK } from './packs/shieldPoint/pack'
import { SIGNALMESH_PACK } from './packs/signalMesh/pack'
import { STREAMFORGE_PACK } from './packs/streamForge/pack'
import type { QuickFile, SamplePack } from './samplePack'
import { SALES_DB_SAMPLE_PACK } from './zozorUd/salesPack'

/**
 * The groups have no effect on the order shown. Featured packs come first, then the lower
 * featuredOrder, then the name: a featured pack with order 3 stands before an unfeatured one with
 * order 1.
 */
const COMMERCE_SAMPLE_PACKS = [RETAIL_PULSE_PACK, CLOUDSCALE_SAAS_PACK, ATTRIBUTION_HUB_PACK]
const FINANCE_SAMPLE_PACKS = [MERIDIAN_BANK_PACK, SHIELDPOINT_INSURANCE_PACK, PEOPLEGRID_HR_PACK]
const OPERATIONS_SAMPLE_PACKS = [FORGEWORKS_PACK, FREIGHTPULSE_PACK, CRESTLINE_PACK]
const HEALTH_ENERGY_ED_SAMPLE_PACKS = [CAREBRIDGE_HEALTH_PACK, GRIDNOVA_ENERGY_PACK, CAMPUSCORE_LEARNING_PACK]
const DIGITAL_TELECOM_SAMPLE_PACKS = [HARBORSTAY_PACK, STREAMFORGE_PACK, SIGNALMESH_PACK]

/** In the order of the Sample Library. */
export const getAllSamplePacks = (): SamplePack[] =>
  [
    SALES_DB_SAMPLE_PACK,
    ...COMMERCE_SAMPLE_PACKS,
    ...FINANCE_SAMPLE_PACKS,
    ...OPERATIONS_SAMPLE_PACKS,
    ...HEALTH_ENERGY_ED_SAMPLE_PACKS,
    ...DIGITAL_TELECOM_SAMPLE_PACKS,
  ].sort(
    (a, b) =>
      Number(b.featured) - Number(a.featured) ||
      a.featuredOrder - b.featuredOrder ||
      a.name.localeCompare(b.name),
  )

/**
 * Spaces around the name are ignored, but upper and lower case count. An unknown name gives
 * undefined, and the caller decides whether that is an error.
 */
export const findSamplePack = (idOrSlugOrConnectionId: string): SamplePack | undefined => {
  const wanted = idOrSlugOrConnectionId.trim()
  return getAllSamplePacks().find(({ id, slug, connectionId }) => [id, slug, connectionId].includes(wanted))
}

/**
 * Compares the id as it stands, without trimming it. The pack is returned along with the file,
 * because opening a file needs its pack.
 */
export const findQuickFile = (id: string): { pack: SamplePack; file: QuickFile } | undefined =>
  getAllSamplePacks()
    .flatMap((pack) => pack.quickFiles.map((file) => ({ pack, file })))
    .find(({ file }) => id === file.connectionId || id === file.alias)
