import { createListeners, createRequests } from '@/bridge/workbench'
import { askShell, socket } from './link'

/** The path on disk of a file that the user dropped or picked; "" when the browser doesn't tell. */
const getPathForFile = async (file: File): Promise<string> => {
  // Only a file that stands in the document can be asked about from outside the page.
  const carrier = document.createElement('input')
  carrier.type = 'file'
  carrier.hidden = true
  carrier.id = `file-${crypto.randomUUID()}`
  try {
    const transfer = new DataTransfer()
    transfer.items.add(file)
    carrier.files = transfer.files
    document.body.append(carrier)
    return await askShell('shell:getFilePath', carrier.id)
  } catch {
    return ''
  } finally {
    carrier.remove()
  }
}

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
