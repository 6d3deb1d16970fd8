/*
 * Checks that each file question is answered through its own promise, and that a withdrawn one
 * resolves to null while the others stay in the queue. Both tests share that queue, so the first
 * has to leave it empty.
 */
import { expect, test, vi } from 'vitest'
import { socket } from '@/frontend/shell/link'
import { pickFile, pickSavePath, useFileQuestions, withdrawFileQuestion } from './fileDialogStore'

test('questions wait for each other, and each answer reaches its own', async () => {
  const opened = pickFile({ title: 'Open Project' })
  const saved = pickSavePath({ title: 'Export' })
  const [first, second] = useFileQuestions.getState()
  if (first?.kind !== 'open' || second?.kind !== 'save') throw new Error('The questions are out of order.')

  first.answer(null)
  expect(useFileQuestions.getState()).toEqual([second])
  second.answer('/tmp/a.csv')
  expect(useFileQuestions.getState()).toEqual([])
  expect([await opened, await saved]).toEqual([null, '/tmp/a.csv'])
})

test('whoever has gone is answered with a no, also when the question is still on its way; others are asked', async () => {
  // Both withdrawals look for request 7; the questions with 6 and with no request have to stay.
  vi.spyOn(socket, 'requestIdOf').mockReturnValue(7)
  const another = pickSavePath({ title: 'Another' }, 6)
  const shown = pickFile({ title: 'Shown' }, 7)
  withdrawFileQuestion(shown)
  expect(await shown).toBeNull()

  // The question is asked one microtask later, so the withdrawal finds nothing at first and has to
  // catch it through its subscription.
  const onItsWay = Promise.resolve().then(() => pickFile({ title: 'On its way' }, 7))
  withdrawFileQuestion(onItsWay)
  void pickFile({ title: 'Of the page itself' })
  expect(await onItsWay).toBeNull()

  const titles = useFileQuestions.getState().map(({ options }) => options.title)
  expect(titles).toEqual(['Another', 'Of the page itself'])
  useFileQuestions.getState()[0]?.answer(null)
  expect(await another).toBeNull()
})
