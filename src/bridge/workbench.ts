/*
 * Builds both directions of the bridge over one `BridgeLink`: methods that send requests, and
 * functions that register listeners for events. The request methods are made from `REQUESTS`, so a
 * member added there gets its method without a change here. Payloads arrive as unknown, so the
 * listeners convert or check them first. Each registration returns the link's function that ends
 * it.
 */
import { IPC_CHANNELS } from './channels'
import type { MenuAction, WorkbenchEvents } from './events'
import type { RequestMember } from './request'
import { type Area, REQUESTS, type SignatureOf } from './requests'

/** What carries requests and events between the page and the back end. */
export interface BridgeLink {
  request(channel: string, args: unknown[]): Promise<unknown>
  /** Returns the function that removes exactly this registration. */
  listen(event: keyof WorkbenchEvents, listener: (payload: unknown) => void): () => void
}

/**
 * Turns `(id: string) => X` into `(id: string) => Promise<X>`. `Awaited` keeps an answer that is
 * already a promise from being wrapped twice.
 */
type Asking<F> = F extends (...args: infer A) => infer R ? (...args: A) => Promise<Awaited<R>> : never

export type WorkbenchRequests = {
  [A in Area]: { [M in keyof (typeof REQUESTS)[A]]: Asking<SignatureOf<(typeof REQUESTS)[A][M]>> }
}

/** Every request as a method that sends exactly its declared arguments. */
export const createRequests = (link: BridgeLink): WorkbenchRequests => {
  // `slice` cuts but never fills up: with a count of 2, `('c1')` sends `['c1']`, and `('c1', true,
  // 'x')` sends `['c1', true]`.
  const ask =
    ({ channel, argumentCount }: RequestMember) =>
    (...args: unknown[]) =>
      link.request(channel, args.slice(0, argumentCount))
  const areas = Object.entries(REQUESTS).map(([area, members]) => [
    area,
    Object.fromEntries(Object.entries(members).map(([name, member]) => [name, ask(member)])),
  ])
  // The result is `any` here, so the type checker does not compare the built methods with
  // `WorkbenchRequests`.
  return Object.fromEntries(areas)
}

export const createListeners = (link: BridgeLink) => {
  // The menu actions share one channel and differ only in the payload, so each listener is called
  // for all of them and has to filter out its own.
  const onMenuAction = (action: MenuAction) => (listener: () => void) =>
    link.listen(IPC_CHANNELS.PROJECT_MENU_ACTION, (payload) => {
      if (payload === action) listener()
    })
  return {
    app: {
      onFullScreenChanged: (listener: (fullScreen: boolean) => void) =>
        link.listen(IPC_CHANNELS.APP_FULLSCREEN_CHANGED, (payload) => listener(Boolean(payload))),
      onFileUnreadable: (listener: (filePath: string) => void) =>
        link.listen(IPC_CHANNELS.APP_FILE_UNREADABLE, (payload) => listener(String(payload))),
    },
    project: {
      onOpenProjectFile: (listener: (filePath: string) => void) =>
        link.listen(IPC_CHANNELS.PROJECT_OPEN_FILE_REQUEST, (payload) => {
          if (typeof payload === 'string' && payload !== '') listener(payload)
        }),
      onMenuOpenProject: onMenuAction('open'),
      onMenuSaveProjectAs: onMenuAction('save_as'),
      onMenuNewConnection: onMenuAction('new_connection'),
    },
  }
}
