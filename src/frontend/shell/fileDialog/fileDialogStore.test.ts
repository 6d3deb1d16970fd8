import { expect, test } from 'vitest'
import { pickFiles, pickSavePath, useFileQuestions, withdrawFileQuestion } from './fileDialogStore'

test('questions wait for each other, and each answer reaches its own', async () => {
  const opened = pickFiles({ title: 'Open Project' })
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
  const shown = pickFiles({ title: 'Shown' })
  withdrawFileQuestion(shown)
  expect(await shown).toBeNull()

  const onItsWay = Promise.resolve().then(() => pickFiles({ title: 'On its way' }))
  withdrawFileQuestion(onItsWay)
  expect(await onItsWay).toBeNull()
  await Promise.resolve()
  void pickFiles({ title: 'Another' })
  expect(useFileQuestions.getState()).toHaveLength(1)
})
