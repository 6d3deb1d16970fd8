/*
 * Connects the bridge's sample requests to the pack registry, passing ids and results straight
 * through.
 */
import type { RequestTable } from '@/bridge/requestTable'
import { ZOZORUD_PACK_ID } from '@/shared/samples/zozorUdIds'
import type { SamplePackRegistry } from './samplePackRegistry'

export const registerSampleHandlers = (requests: RequestTable, samples: SamplePackRegistry): void => {
  requests.handle('samples', {
    list: (activeConnectionId) => samples.listSamplePacks(activeConnectionId),
    open: (packId) => samples.openSamplePack(packId),
    reset: (packId) => samples.resetSamplePack(packId),
  })
  // Sits under 'connections' and takes no id: the pack is fixed to ZozorUD.
  requests.handle('connections', { openSampleZozorUd: () => samples.openQuickStart(ZOZORUD_PACK_ID) })
}
