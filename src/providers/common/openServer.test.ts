/*
 * Aborts while `open` is still pending, so the caller is refused first and the client answers
 * afterwards. The closing then runs with nobody awaiting it, which is why the test has to poll for
 * it.
 */
import { expect, test, vi } from 'vitest'
import { openServer } from './openServer'

test('who turns away from a server waits no longer, and what it opens late is closed', async () => {
  let answer = (_opened: object) => {}
  const opened = new Promise<object>((resolve) => {
    answer = resolve
  })
  const close = vi.fn(async () => {})
  const stop = new AbortController()
  const client = { label: 'Test', defaultPort: 1, open: () => opened, close }
  const opening = openServer({ name: '', type: 'postgres' }, {}, client, stop.signal)
  stop.abort(new Error('Enough'))
  await expect(opening).rejects.toThrow('Enough')
  answer({})
  await vi.waitFor(() => expect(close).toHaveBeenCalledOnce())
})
