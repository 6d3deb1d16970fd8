import type { RequestTable } from '@/bridge/requestTable'
import type { SamplePackRegistry } from './samplePackRegistry'

export const registerSampleHandlers = (requests: RequestTable, samples: SamplePackRegistry): void => {
  requests.handle('samples', {
    list: (activeConnectionId) => samples.listSamplePacks(activeConnectionId),
    open: (packId) => samples.openSamplePack(packId),
    reset: (packId) => samples.resetSamplePack(packId),
  })
  requests.handle('connections', { openSampleZozorUd: () => samples.openSampleZozorUd() })
}
