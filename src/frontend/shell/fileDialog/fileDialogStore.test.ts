import { expect, test } from 'vitest'
import { pickFiles, pickSavePath, useFileQuestions } from './fileDialogStore'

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
