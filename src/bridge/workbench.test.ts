/*
 * Tests the bridge over a link in memory: that requests and events together cover the channels,
 * that surplus arguments are cut off, and that events reach the right listeners. The link records
 * what is sent and lets a test announce a payload, so no back end is needed.
 */
import { expect, test } from 'vitest'
import { IPC_CHANNELS } from './channels'
import { REQUESTS } from './requests'
import { createListeners, createRequests } from './workbench'

/**
 * The link ignores event names: `announce` hands its payload to the listeners of every event.
 */
const createLink = () => {
  const sent: [string, unknown[]][] = []
  const listeners = new Set<(payload: unknown) => void>()
  return {
    sent,
    announce: (payload: unknown) => {
      for (const listener of listeners) listener(payload)
    },
    request: async (channel: string, args: unknown[]) => {
      sent.push([channel, args])
    },
    listen: (_event: string, listener: (payload: unknown) => void) => {
      listeners.add(listener)
      return () => listeners.delete(listener)
    },
  }
}

test('every channel but the events has its one request', () => {
  const requests = Object.values(REQUESTS)
    .flatMap((area) => Object.values(area))
    .map((member) => member.channel)
  // These channels carry events and have no request. A new event channel must be added here, or
  // the comparison with all channels fails.
  const events = [
    IPC_CHANNELS.APP_FULLSCREEN_CHANGED,
    IPC_CHANNELS.APP_FILE_UNREADABLE,
    IPC_CHANNELS.PROJECT_MENU_ACTION,
    IPC_CHANNELS.PROJECT_OPEN_FILE_REQUEST,
  ]
  expect([...requests, ...events].sort()).toEqual(Object.values(IPC_CHANNELS).sort())
  // Catches two requests on one channel even if two names in `IPC_CHANNELS` had the same value.
  expect(new Set(requests).size).toBe(requests.length)
})

test('a request sends its declared arguments and no more', async () => {
  const link = createLink()
  const workbench = createRequests(link)
  // The cast lets the surplus argument past the type checker, so that the cut at run time is what
  // gets tested.
  const listWith = workbench.connections.list as (...args: unknown[]) => Promise<unknown>
  await listWith('surplus')
  await workbench.schema.getCatalog('c1')
  expect(link.sent).toEqual([
    ['connections:list', []],
    ['schema:getCatalog', ['c1']],
  ])
})

test('a menu action reaches those who listen for it', () => {
  const link = createLink()
  const { project } = createListeners(link)
  const heard: string[] = []
  const stop = project.onMenuOpenProject(() => heard.push('first'))
  project.onMenuOpenProject(() => heard.push('second'))
  project.onMenuSaveProjectAs(() => heard.push('save'))
  link.announce('open')
  stop()
  link.announce('open')
  // Both listeners hear the first "open" and only the second hears the next, after `stop`. "save"
  // is missing because its listener waits for `save_as`.
  expect(heard).toEqual(['first', 'second', 'second'])
})

test('events with nothing in them are dropped or read as false', () => {
  const link = createLink()
  const { app, project } = createListeners(link)
  const heard: unknown[] = []
  app.onFullScreenChanged((fullScreen) => heard.push(fullScreen))
  project.onOpenProjectFile((path) => heard.push(path))
  link.announce(undefined)
  link.announce('')
  // Both payloads become false for the full-screen listener, and the path listener takes neither.
  expect(heard).toEqual([false, false])
})
