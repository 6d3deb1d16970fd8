/*
 * Checks both ends of a chat turn: which part of a reply becomes the SQL draft, and which messages
 * go out with a new question.
 */
import { expect, test } from 'vitest'
import { buildUserMessages, parseAssistantResponse } from './chatMessages'

/**
 * A tilde stands for a fence of three backticks, which keeps the cases below readable.
 */
const fenced = (text: string) => text.replaceAll('~', '```')

test.each([
  ['~sql\nSELECT 1\n~', 'SELECT 1', 'Generated SQL query based on your schema.'],
  ['Here:\r\n~SQL \r\nSELECT 1\r\n~', 'SELECT 1', 'Here:'],
  ['~duckdb\nSELECT 1~ or ~\nSELECT 2~', 'SELECT 1', 'or ~\nSELECT 2~'],
  ['~\nSELECT 1\n~ Done', 'SELECT 1', 'Done'],
  ['~text\nplan\n~\nRun this:\n~postgresql\nSELECT 1\n~', 'SELECT 1', '~text\nplan\n~\nRun this:'],
  ['~SELECT 1~', undefined, '~SELECT 1~'],
  ['~sql\nDELETE FROM cut_off', undefined, '~sql\nDELETE FROM cut_off'],
  ['Nothing ~sql\n~', undefined, 'Nothing'],
  [' ', undefined, 'No response returned by the model.'],
])('the draft of %j is %j', (reply, sqlDraft, explanation) => {
  // `toEqual` treats a missing `sqlDraft` like an undefined one, so the rows without a draft
  // match.
  expect(parseAssistantResponse(fenced(reply))).toEqual({ sqlDraft, explanation: fenced(explanation) })
})

test('the last eight turns, from a question on, go before the new one with its query and error', () => {
  const history = Array.from({ length: 12 }, (_, at) => ({
    id: '',
    role: at === 4 ? ('assistant' as const) : ('user' as const),
    content: `${at}`,
    createdAt: '',
  }))
  const messages = buildUserMessages({
    connectionId: 'a',
    provider: 'ollama',
    model: '',
    history,
    prompt: ' Why? ',
    currentSql: 'SELECT x',
    currentSqlError: 'No x',
  })
  // Of turns 0 to 11, the last eight are 4 to 11. Turn 4 is an answer and is dropped, which leaves
  // seven, and the new question makes eight.
  expect(messages).toHaveLength(8)
  expect(messages[0]).toEqual({ role: 'user', content: '5' })
  expect(messages[7]?.content).toBe(
    fenced(
      'Why?\n\nActive query window (current SQL in editor):\n~sql\nSELECT x\n~\n\nLatest SQL execution error from the database:\nNo x',
    ),
  )
})
