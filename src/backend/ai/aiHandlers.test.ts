/*
 * Tests the AI side of the back end through a test page, from stored keys and settings to the
 * request that goes out and the reply or error that comes back. A test calls `start` with the
 * answer it wants from the network; `start` puts that in place of `fetch` and records the requests
 * in `sent`. The first `chat` also opens and connects the sample database, which tests of model
 * lists and settings do without. `start` registers its own cleanup, so it must be called inside a
 * test.
 */
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { getStorageDir } from '@/backend/stores/storageDir'
import { createTestPage } from '@/backend/testing/createTestPage'
import { isolateStorage } from '@/backend/testing/isolateStorage'
import type { AiCloudProviderId, AiProviderId } from '@/shared/ai/aiConfig'
import { builtInModels } from '@/shared/ai/aiProviders'
import { buildSystemPrompt } from './chatMessages'
import type { Fetch } from './providerApis'

isolateStorage()

const KEY = 'sk-tiger'
/**
 * The reasoning in front has to be stripped: the tests expect just `Hi` from this reply.
 */
const COMPLETION = { choices: [{ message: { content: '<think>Hi?</think>\nHi' } }] }
const OLLAMA = 'http://127.0.0.1:11434'

const refuse = (status: number, body = '') => new Response(body, { status })
const configPath = () => join(getStorageDir(), 'ai-config.json')

/** The back end with one connection, and `answer` in place of the network. */
const start = async (answer: (...request: Parameters<Fetch>) => Response | Promise<Response>) => {
  const sent: (RequestInit & { url: string })[] = []
  vi.stubGlobal('fetch', async (url: string, init: RequestInit) => {
    // Refuses the headers that the real one refuses, in its words.
    new Headers(init.headers)
    // Recorded only after the header check, so a request with an invalid header neither appears in
    // `sent` nor reaches `answer`.
    sent.push({ url, ...init })
    return answer(url, init)
  })
  const { workbench, services } = createTestPage()
  // This also takes back the spy that the test of the four seconds puts on `AbortSignal.timeout`.
  onTestFinished(async () => {
    vi.unstubAllGlobals()
    vi.restoreAllMocks()
    await services.providerRegistry.disconnectAll()
  })
  const connect = async () => {
    await workbench.samples.open('zozorud')
    const [{ id } = { id: '' }] = await workbench.connections.list()
    await workbench.connections.connect(id)
    return id
  }
  let connected: Promise<string> | undefined
  // Keeps the promise rather than the id, so later calls, even overlapping ones, share one
  // connection. After a disconnect it still gives the old id and doesn't connect again.
  const connectionId = () => (connected ??= connect())
  // The empty model leaves the choice to the back end; for OpenAI the first test then expects
  // `gpt-4o-mini`.
  const chat = async (provider: AiProviderId) =>
    workbench.ai.chat({
      connectionId: await connectionId(),
      prompt: 'Who buys?',
      provider,
      model: '',
      history: [],
    })
  return { ai: workbench.ai, workbench, sent, chat, connectionId }
}

const BEARER = { Authorization: `Bearer ${KEY}` }
const ANTHROPIC = { 'x-api-key': KEY, 'anthropic-version': '2023-06-01' }
const GOOGLE = 'https://generativelanguage.googleapis.com/v1beta'

test('each provider is sent its own key, at its own address, in its own form', async () => {
  // The first block has no text and must be skipped, so that Anthropic's reply also comes out as
  // `Hi`.
  const blocks = [{ type: 'thinking' }, { type: 'text', text: 'Hi' }]
  const { ai, sent, chat } = await start((url) =>
    Response.json(url.includes('anthropic') ? { content: blocks } : COMPLETION),
  )
  const question = { role: 'user', content: 'Who buys?' }
  const system = expect.stringMatching(/"sqlite"[\s\S]*Schema Metadata:\n-- Database/)
  // Anthropic's case below differs: there the system prompt stands beside the messages, and
  // `max_tokens` takes the place of the temperature.
  const completion = { temperature: 0.1, messages: [{ role: 'system', content: system }, question] }
  const cases: [AiProviderId, string, object, string, object][] = [
    ['openrouter', 'https://openrouter.ai/api/v1/chat/completions', BEARER, 'openrouter/auto', completion],
    ['openai', 'https://api.openai.com/v1/chat/completions', BEARER, 'gpt-4o-mini', completion],
    ['gemini', `${GOOGLE}/openai/chat/completions`, BEARER, 'gemini-2.5-flash', completion],
    ['grok', 'https://api.x.ai/v1/chat/completions', BEARER, 'grok-3-mini', completion],
    [
      'anthropic',
      'https://api.anthropic.com/v1/messages',
      ANTHROPIC,
      'claude-sonnet-4-0',
      { max_tokens: 2048, system, messages: [question] },
    ],
    ['ollama', `${OLLAMA}/v1/chat/completions`, {}, 'llama3', completion],
  ]
  for (const [provider, url, headers, model, body] of cases) {
    // Ollama needs no key. The others go through three states: no key, a key with an ellipsis,
    // which can be saved but not used, and a key with spaces around it, which must arrive trimmed.
    if (provider !== 'ollama') {
      await expect(chat(provider)).rejects.toThrow('API key is not configured')
      await ai.saveApiKey(provider, `${KEY}…`)
      await expect(chat(provider)).rejects.toThrow('Paste it again')
      await ai.saveApiKey(provider, ` ${KEY} `)
    }
    expect((await chat(provider)).message.content).toBe('Hi')
    // `splice(0)` empties the record for the next provider. Exactly one request is expected, so
    // the chat without a key must have sent nothing.
    expect(sent.splice(0).map((request) => ({ ...request, body: JSON.parse(String(request.body)) }))).toEqual(
      [
        {
          url,
          method: 'POST',
          redirect: 'error',
          headers: { 'Content-Type': 'application/json', ...headers },
          body: { model, ...body },
        },
      ],
    )
  }
})

test('no row value of the sample is in anything sent', async () => {
  const { workbench, sent, chat, connectionId } = await start(() => Response.json(COMPLETION))
  const { contextPreview } = await chat('ollama')
  // Whole words count: the state MA is not sent with PRIMARY.
  const spaced = (text: string) =>
    ` ${text
      .replace(/\\n|\W/g, ' ')
      .replace(/ +/g, ' ')
      .trim()} `
  // In the JSON body a line break is a backslash and an n. `spaced` removes both together;
  // otherwise the n would stick to the next word, and a leaked MA would be missed as `nMA`.
  const body = spaced(String(sent[0]?.body))
  const values = new Set<string>()
  for (const table of ['Customers', 'Orders', 'OrderItems', 'Products']) {
    expect(contextPreview.schemaDdl).toContain(`${table} (`)
    const { resultSets } = await workbench.query.execute({
      connectionId: await connectionId(),
      sql: `SELECT * FROM ${table}`,
    })
    for (const row of resultSets[0]?.rows ?? [])
      for (const value of Object.values(row)) if (value !== null) values.add(spaced(String(value)))
  }
  // Guards against an empty pass: with few or no values read, the last check would prove nothing.
  expect(values.size).toBeGreaterThan(1000)
  // Values that the prompt's fixed text holds anyway are no leak. The temperature 0.1 becomes `0
  // 1`, so a row value of 0 or 1 isn't reported.
  const fixedWording = spaced(`${buildSystemPrompt('sqlite', '')} temperature 0.1`)
  const isSent = (value: string) => body.includes(value) && !fixedWording.includes(value)
  expect([...values].filter(isSent)).toEqual([])
})

test('a source that is not connected is refused, and stays unconnected', async () => {
  const { ai, workbench, sent, chat, connectionId } = await start(() => Response.json(COMPLETION))
  // `connectionId` connects first, so this source was connected once and has been closed; `chat`
  // then uses the same id.
  await workbench.connections.disconnect(await connectionId())
  await expect(chat('ollama')).rejects.toThrow('No schema catalog is loaded for connection')
  await expect(ai.getContextPreview('federation:gone')).rejects.toThrow(
    '"federation:gone". Connect to the data source first.',
  )
  expect(sent).toEqual([])
})

test('a failure tells what happened, and never the key', async () => {
  // Replaced in each round below; `start` gets a function that reads the variable anew for each
  // request.
  let answer = async () => refuse(500)
  const { ai, chat } = await start(() => answer())
  // Each case is a way for the key to come back: in an error body, escaped within JSON, in the
  // message about an invalid header, in a body that a JSON parser would quote. The last is a plain
  // network failure, whose cause must be told. The key with a line break never reaches its
  // `answer`, because the header check throws first.
  const cases: [string, typeof answer, string][] = [
    [KEY, async () => refuse(401, `Bad key ${KEY}`), 'OpenAI request failed (401): Bad key ••••'],
    [
      'sk-"tiger',
      async () => refuse(401, JSON.stringify('sk-"tiger')),
      'OpenAI request failed (401): "••••"',
    ],
    ['sk-abc\ntiger', answer, '"Bearer ••••" is an invalid header value'],
    [KEY, async () => new Response(KEY), "OpenAI's reply is not valid JSON."],
    [
      KEY,
      () => Promise.reject(new TypeError('fetch failed', { cause: new Error('ECONNRESET') })),
      'Could not reach OpenAI at api.openai.com: ECONNRESET',
    ],
  ]
  for (const [key, given, text] of cases) {
    answer = given
    await ai.saveApiKey('openai', key)
    await expect(chat('openai')).rejects.toThrow(text)
  }
})

test('a model that refuses the temperature is asked once more without', async () => {
  let isAlwaysRefused = false
  const { ai, sent, chat } = await start((_, { body }) =>
    isAlwaysRefused || String(body).includes('"temperature"')
      ? refuse(400, "Unsupported value: 'temperature'")
      : Response.json(COMPLETION),
  )
  await ai.saveApiKey('openai', KEY)
  expect((await chat('openai')).explanation).toBe('Hi')
  isAlwaysRefused = true
  await expect(chat('openai')).rejects.toThrow('(400)')
  // Two requests for each chat, one with the temperature and one without; a second refusal is
  // final.
  expect(sent).toHaveLength(4)
})

// Gemini's list comes from its own API with its own key header, though its chat uses the OpenAI
// form with a bearer key.
test.each<[AiCloudProviderId, string, object]>([
  ['openrouter', 'https://openrouter.ai/api/v1/models', BEARER],
  ['openai', 'https://api.openai.com/v1/models', BEARER],
  ['anthropic', 'https://api.anthropic.com/v1/models', ANTHROPIC],
  ['gemini', `${GOOGLE}/models?pageSize=200`, { 'x-goog-api-key': KEY }],
  ['grok', 'https://api.x.ai/v1/models', BEARER],
])('the models of %s are listed with the stored key, and go with it', async (provider, url, headers) => {
  // One reply serves both forms, `data` with ids and `models` with names. Any other address gets a
  // 404, which would not give a live list.
  const { ai, sent } = await start((asked) =>
    asked === url ? Response.json({ data: [{ id: 'm' }], models: [{ name: 'm' }] }) : refuse(404),
  )
  await expect(ai.listProviderModels(provider)).rejects.toThrow('API key cannot be empty')
  await ai.saveApiKey(provider, KEY)
  const { models, source } = await ai.listProviderModels(provider)
  expect([source, models]).toEqual(['live', [{ id: 'm', name: 'm', provider }]])
  expect(sent.splice(0)).toMatchObject([{ url, headers, redirect: 'error' }])
  const config = await ai.getConfig()
  expect(config).toMatchObject({
    configuredProviders: { [provider]: true },
    discoveredModels: { [provider]: models },
  })
  // `sent` was emptied above, so it holds only what `getConfig` may have sent; the list request
  // itself must carry the key. The settings file mustn't show the key in plain text.
  expect(JSON.stringify([config, sent, readFileSync(configPath(), 'utf8')])).not.toContain(KEY)

  // Saving an empty key removes the stored one, and the models found with it go too.
  await ai.saveApiKey(provider, '')
  expect(await ai.getConfig()).toMatchObject({
    configuredProviders: { [provider]: false },
    discoveredModels: { [provider]: [] },
  })
})

test.each([
  [403, '', 'API key was rejected by provider'],
  [503, '', 'Could not load live models (HTTP 503)'],
  [200, '{}', 'Provider returned no models'],
  [200, '<html>', 'Could not load live models'],
])('status %i with %j gives the built-in list', async (status, body, reason) => {
  // `refuse` only builds a response, so it serves for status 200 as well. There the body is at
  // fault: `{}` has no models and `<html>` is not JSON.
  const { ai } = await start(() => refuse(status, body))
  expect(await ai.listProviderModels('grok', KEY)).toEqual({
    provider: 'grok',
    models: builtInModels('grok'),
    source: 'catalog',
    warning: `${reason}; using built-in model list.`,
  })
})

// An entry counts by its `name` or else its `model`, and one with neither is dropped. An empty
// list is a full answer; only a reply without `models` leads to the second address, which knows
// `other`.
test.each([
  [{ models: [{ name: 'a' }, { model: 'b' }, {}] }, ['a', 'b']],
  [{ models: [] }, []],
  [{ error: 'unknown' }, ['other']],
])('a local server whose tags are %j has the models %j', async (tags, names) => {
  const { ai } = await start((url) =>
    Response.json(url === 'http://box/api/tags' ? tags : { data: [{ id: 'other' }] }),
  )
  expect(await ai.listOllamaModels(' http://box// ')).toEqual(names)
})

test('an address that never answers holds the settings up for four seconds', async () => {
  const { ai } = await start(
    (_, { signal }) =>
      new Promise((_, reject) =>
        signal?.aborted ? reject(signal.reason) : signal?.addEventListener('abort', reject),
      ),
  )
  // Made before the spy, while `timeout` is still the real one. The test thus waits 5 ms, and the
  // recorded call below proves the 4000.
  const shortly = AbortSignal.timeout(5)
  const timeout = vi.spyOn(AbortSignal, 'timeout').mockReturnValue(shortly)
  expect(await ai.getConfig()).toMatchObject({ provider: 'ollama', model: '', ollamaBaseUrl: OLLAMA })
  expect(timeout.mock.calls).toEqual([[4000]])
})

test('what is unsound in the file is left out, and a write that fails rejects', async () => {
  const { ai } = await start(() => refuse(404))
  // A folder can't be written as a file, so this blocks the temporary path even for root, whom
  // file permissions wouldn't stop.
  mkdirSync(join(`${configPath()}.tmp`, 'in-the-way'), { recursive: true })
  // Only the first entry has an id: it is trimmed to `g`, which also becomes its name. The entry
  // without an id and the null are dropped, and the 7 counts as an empty list.
  const discoveredModels = { grok: [{ id: ' g ' }, { name: 'x' }, null], openai: 7 }
  writeFileSync(
    configPath(),
    JSON.stringify({ provider: 'mistral', model: 'm'.repeat(300), discoveredModels }),
  )
  // The unknown provider gives way to the default, and the 300 letters are cut to 200; one bad
  // field doesn't discard the others.
  expect(await ai.getConfig()).toMatchObject({
    provider: 'ollama',
    model: 'm'.repeat(200),
    discoveredModels: { grok: [{ id: 'g', name: 'g', provider: 'grok' }], openai: [] },
  })
  await expect(ai.updateConfig({ model: 'new' })).rejects.toThrow('ai-config.json')
})
