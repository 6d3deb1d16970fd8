import type { RequestTable } from '@/bridge/requestTable'
import { consumePendingOpenProjectFile } from './projectOpenQueue'

export const registerProjectHandlers = (requests: RequestTable): void =>
  requests.handle('project', { consumePendingOpenFile: consumePendingOpenProjectFile })
