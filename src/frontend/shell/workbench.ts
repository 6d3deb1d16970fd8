import { createListeners, createRequests } from '@/bridge/workbench'
import { getPathForFile } from './filePath'
import { socket } from './link'

const requests = createRequests(socket)
const listeners = createListeners(socket)

/** The page's only road to the back end. */
export const workbench = {
  ...requests,
  app: { ...requests.app, ...listeners.app },
  project: { ...requests.project, ...listeners.project, getPathForFile },
}

export type Workbench = typeof workbench

declare global {
  interface Window {
    workbench: Workbench
  }
}
