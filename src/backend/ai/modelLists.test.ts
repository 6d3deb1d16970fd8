/*
 * Feeds sample provider payloads to the model list parser and compares the resulting ids, joined
 * by spaces, so one string checks selection, order and removal of repeats together. A separate
 * case checks the limits on the number of models and on the length of their names.
 */
import { expect, test } from 'vitest'
import type { AiCloudProviderId } from '@/shared/ai/aiConfig'
import { parseProviderModelsPayload } from './modelLists'

const listOf = (ids: string) => ({ data: ids.split(' ').map((id) => ({ id })) })

// The second OpenAI row has no chat model, so both ids come back, and as neither has a rank they
// are sorted by id. The Anthropic rows show that null entries and numeric ids are dropped, and
// that a bare array without `data` gives nothing.
test.each<[AiCloudProviderId, unknown, string]>([
  [
    'openai',
    listOf('gpt-4o-mini whisper-1 gpt-4.1 o3 gpt-4o-audio gpt-4 gpt-5-mini'),
    'gpt-5-mini gpt-4.1 gpt-4o-mini o3 gpt-4',
  ],
  ['openai', listOf('whisper-1 text-embedding-3'), 'text-embedding-3 whisper-1'],
  ['grok', listOf('grok-3-mini grok-2-image grok-3-x other grok-4'), 'grok-4 grok-3-x grok-3-mini other'],
  ['openrouter', listOf('z a z'), 'z a'],
  ['anthropic', { data: [null, { id: 7 }, { id: ' b ' }] }, 'b'],
  ['anthropic', [{ id: 'a' }], ''],
  [
    'gemini',
    {
      models: [
        { name: 'models/gemini-2.5-flash-lite' },
        { name: 'models/gecko', supportedGenerationMethods: ['embedContent'] },
        { name: 'models/gemini-2.5-flash-tts' },
        { name: 'models/gemini-2.5-flash-x', supportedGenerationMethods: ['generateContent'] },
      ],
    },
    'gemini-2.5-flash-x gemini-2.5-flash-lite',
  ],
])('%s: case %# keeps the chat models, best first', (provider, payload, ids) => {
  expect(
    parseProviderModelsPayload(provider, payload)
      .map(({ id }) => id)
      .join(' '),
  ).toBe(ids)
})

test('a list is bounded in length and in its texts', () => {
  const data = Array.from({ length: 600 }, (_, at) => ({ id: `m${at}`, display_name: 'n'.repeat(300) }))
  const models = parseProviderModelsPayload('anthropic', { data })
  expect(models).toHaveLength(500)
  expect(models[0]).toEqual({ id: 'm0', name: 'n'.repeat(200), provider: 'anthropic' })
})
