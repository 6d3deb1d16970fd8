import type { ActionGroup } from './actionGroup'
import { notBuilt } from './notBuilt'
import type { SampleActions } from './workbenchActions'

export const createSampleActions: ActionGroup<SampleActions> = () => ({
  openSampleZozorUd: notBuilt('openSampleZozorUd'),
  openSampleLibrary: notBuilt('openSampleLibrary'),
  closeSampleLibrary: notBuilt('closeSampleLibrary'),
  loadSamplePacksCache: notBuilt('loadSamplePacksCache'),
  launchSamplePack: notBuilt('launchSamplePack'),
  resetSamplePack: notBuilt('resetSamplePack'),
})
