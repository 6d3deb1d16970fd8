/*
 * Provides the connection actions of the workbench store. Each one is what notBuilt returns for
 * the action's own name, so the group matches ConnectionActions and uses neither the setter nor
 * the getter.
 */
import type { ActionGroup } from './actionGroup'
import { notBuilt } from './notBuilt'
import type { ConnectionActions } from './workbenchActions'

export const createConnectionActions: ActionGroup<ConnectionActions> = () => ({
  refreshConnections: notBuilt('refreshConnections'),
  connectToProfile: notBuilt('connectToProfile'),
  openOfflineProjectConnection: notBuilt('openOfflineProjectConnection'),
  disconnectActive: notBuilt('disconnectActive'),
  duplicateConnection: notBuilt('duplicateConnection'),
  deleteConnection: notBuilt('deleteConnection'),
  refreshCatalog: notBuilt('refreshCatalog'),
  applyCatalogUpdate: notBuilt('applyCatalogUpdate'),
})
