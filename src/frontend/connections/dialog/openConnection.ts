import { mayLeaveWorkspace } from '@/frontend/state/workbench/connections/connectionChange'
import { resetWorkspace } from '@/frontend/state/workbench/connections/resetWorkspace'
import { mayEndTransaction } from '@/frontend/state/workbench/connections/userSessions'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { ConnectionProfile } from '@/shared/connections/connectionProfile'
import type { ConnectionProfileInput } from '@/shared/connections/connectionProfileInput'
import { isFileBasedDataSource } from '@/shared/data/dataSourceType'
import { isSameData } from '@/shared/isSameData'

const { getState: get, setState: set } = useWorkbenchStore

const describeData = (profile: ConnectionProfile | ConnectionProfileInput) => {
  const { type, filePath, host, port, database, username, sshTunnel } = profile
  return isFileBasedDataSource(type)
    ? [type, filePath]
    : [type, host, port, database, username, sshTunnel?.host, sshTunnel?.port]
}

/** A new name or environment leaves what is open as it is; another database has other rows. */
export const leadsElsewhere = (profile: ConnectionProfile, input: ConnectionProfileInput): boolean =>
  !isSameData(describeData(profile), describeData(input))

const isShown = ({ id }: ConnectionProfile): boolean =>
  get().activeConnectionId === id && get().connectionMode === 'connected'

/** Saving closes the open connection. Asks first about its transaction and, if needed, about unsaved work. */
export const mayReplace = async (
  profile: ConnectionProfile,
  leavesWorkspace: boolean,
  givenUp: Map<string, unknown>,
): Promise<boolean> => {
  const mayLeave =
    !leavesWorkspace ||
    !isShown(profile) ||
    (await mayLeaveWorkspace(`Changing ${profile.name}`, set, get, givenUp))
  return mayLeave && mayEndTransaction(profile.id, set, get)
}

/** Brings the window up to date with the saved connection. */
export const reconnect = async (
  profile: ConnectionProfile,
  leavesWorkspace: boolean,
  givenUp: Map<string, unknown>,
): Promise<void> => {
  if (!isShown(profile)) return
  if (!leavesWorkspace) await get().refreshCatalog()
  else if (!(await get().connectToProfile(profile.id, { givenUp }))) await leaveOldRows(profile, givenUp)
}

/** Closes the old rows after a failed connect: later edits to them would go to the new database. */
export const leaveOldRows = async (
  profile: ConnectionProfile,
  givenUp: Map<string, unknown>,
): Promise<void> => {
  if (!isShown(profile)) return
  const mayLeave = await mayLeaveWorkspace(`Changing ${profile.name}`, set, get, givenUp)
  if (mayLeave) resetWorkspace({ kind: 'none' }, set, get)
}
