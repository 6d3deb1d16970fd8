/*
 * Checks how `RequestTable` passes on arguments, failures and missing handlers. Each test fills a
 * table of its own, so no handler carries over to the next, and calls `answer` with a channel and
 * arguments keyed by position, as they come over the socket.
 */
import { expect, test } from 'vitest'
import { RequestTable } from './requestTable'

test('a handler gets its declared arguments, absent where they were left out', async () => {
  const requests = new RequestTable()
  const given: unknown[][] = []
  requests.handle('worksheets', {
    open: (...args) => {
      given.push(args)
      return []
    },
  })
  await requests.answer('worksheets:open', { 0: 'w1' })
  await requests.answer('worksheets:open', { 0: 'w1', 1: false, 2: 'surplus' })
  // The handler sees two arguments both times: the absent one is filled in as undefined, and the
  // one at position 2 is dropped.
  expect(given).toEqual([
    ['w1', undefined],
    ['w1', false],
  ])
})

test('a handler that fails fails its own call', async () => {
  const requests = new RequestTable()
  requests.handle('savedQueries', {
    list: (id) => {
      if (id === 'bad') throw new Error('No such connection')
      return []
    },
  })
  await expect(requests.answer('savedQueries:list', { 0: 'bad' })).rejects.toThrow('No such connection')
  expect(await requests.answer('savedQueries:list', { 0: 'good' })).toEqual([])
})

test('a request has one handler, and one without says so', async () => {
  const requests = new RequestTable()
  requests.handle('ai', { listOllamaModels: () => [] })
  // `handle` throws at once and needs a function around it, while `answer` is async and rejects.
  expect(() => requests.handle('ai', { listOllamaModels: () => [] })).toThrow('ai:listOllamaModels')
  await expect(requests.answer('insights:list', {})).rejects.toThrow('insights:list has no handler.')
  // A name that every plain object inherits must not pass for a handler.
  await expect(requests.answer('toString', {})).rejects.toThrow('toString has no handler.')
})
