/*
 * Tests the assistant's stores together against a back end played by a request table. `start` puts
 * a fresh back end and fresh stores in place and opens the drawer, and the tests then act through
 * the same functions as the views. The chat handler records each request and fails, so `chats`
 * shows exactly what would have left the page. Most expectations are about that: which provider,
 * which connection and which query text.
 */
import { expect, test } from 'vitest'
import { type HandlersOf, RequestTable } from '@/bridge/requestTable'
import { answerPageWith } from '@/frontend/shell/testing/testBackEnd'
import { startQueries } from '@/frontend/state/testing/testQueries'
import { createLateReply, titleInFront, toastTexts } from '@/frontend/state/testing/testWorkbench'
import { shownSqlTab } from '@/frontend/state/workbench/sql/sqlTab'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { AiChatRequest } from '@/shared/ai/aiChat'
import { type AiConfig, byCloudProvider, byProvider } from '@/shared/ai/aiConfig'
import { blankWizardIr } from '@/shared/designer/defaultWizardIr'
import {
  chooseModel,
  loadAiConfig,
  removeKey,
  saveAndRefreshModels,
  setDraftKey,
  useAiSettingsStore,
} from './aiSettingsStore'
import { sendPrompt, takePendingPrompt, toggleActiveQuery, useConversationStore } from './conversationStore'
import { findRemoteOllamaHost } from './offeredModels'
import { insertDraft, openDraftInWizard } from './takeDraft'
import { findWorkAtHand } from './workAtHand'

/**
 * Read anew at each call, since a state object taken earlier wouldn't show later changes.
 */
const settings = useAiSettingsStore.getState
const conversation = useConversationStore.getState

const LOCAL = { id: 'coder', name: 'coder', provider: 'ollama' } as const
const SANDBOX = { connectionId: 'federation:s', dialect: 'duckdb' } as const
const SHOP = { connectionId: 'a', dialect: 'sqlite' } as const

/** An open drawer. Ollama is chosen but stopped, and a key of OpenAI is stored. */
const start = async (given: Partial<AiConfig> = {}, answers: Partial<HandlersOf<'ai'>> = {}) => {
  const { workbench } = await startQueries()
  const chats: AiChatRequest[] = []
  // Plays the back end's memory: the handlers replace it, and the next `getConfig` returns the
  // result.
  let stored: AiConfig = {
    provider: 'ollama',
    model: 'coder',
    ollamaBaseUrl: 'http://localhost:1',
    configuredProviders: byCloudProvider((id) => id === 'openai'),
    discoveredModels: byProvider(() => []),
    ...given,
  }
  const requests = new RequestTable()
  requests.handle('designer', { parseSqlToIr: (_, dialect) => blankWizardIr(dialect) })
  requests.handle('ai', {
    getConfig: () => stored,
    updateConfig: (patch) => {
      // The models are merged per provider, so a patch without them, as `chooseModel` sends it,
      // leaves them in place.
      stored = {
        ...stored,
        ...patch,
        discoveredModels: { ...stored.discoveredModels, ...patch.discoveredModels },
      }
      return stored
    },
    saveApiKey: (provider, key) => {
      // An empty key marks the provider as not configured, which is what `removeKey` relies on.
      stored = { ...stored, configuredProviders: { ...stored.configuredProviders, [provider]: key !== '' } }
      return { ok: true }
    },
    // Ollama answers without any model, as if nothing were installed, and a hosted provider offers
    // one named `live`.
    listProviderModels: (provider) => ({
      provider,
      source: 'live',
      models: provider === 'ollama' ? [] : [{ id: 'live', name: 'Live', provider }],
    }),
    // Since it throws, a question leaves two turns behind: itself and the failure "No answer".
    chat: (request) => {
      chats.push(request)
      throw new Error('No answer')
    },
    ...answers,
  })
  answerPageWith(requests)
  // The stores belong to the module and outlive a test, so they go back to their first state
  // before the settings load.
  useAiSettingsStore.setState(useAiSettingsStore.getInitialState())
  useConversationStore.setState(useConversationStore.getInitialState())
  loadAiConfig()
  // `loadAiConfig` returns its clean-up, not a promise, so the flag is the way to know that it has
  // finished.
  await expect.poll(() => settings().configLoaded, { interval: 1 }).toBe(true)
  return { workbench, chats }
}

test('with Ollama stopped, nothing goes to a hosted provider until the user saves keys', async () => {
  const { workbench, chats } = await start()
  workbench().askAiWithPrompt('Fix it')
  // The question is refused for want of a model, but waits in the input line. That is why
  // `sendPrompt()` without an argument can send it later.
  await takePendingPrompt()
  expect(conversation()).toMatchObject({ prompt: 'Fix it', turns: [] })
  expect(toastTexts()).toEqual(['Configure an API key or local Ollama model first'])
  // OpenAI has a stored key and offers a model, yet a refresh must not move the chat there.
  await saveAndRefreshModels('refresh')
  await sendPrompt()
  expect(chats).toEqual([])

  // A save may change the provider even with no key typed, so the choice goes from `coder` to
  // `live`.
  await saveAndRefreshModels('save')
  expect(settings().statusMessage?.text).toBe('Saved to Keychain · loaded live models from 1 provider.')
  await sendPrompt()
  expect(chats).toMatchObject([{ provider: 'openai', model: 'live', prompt: 'Fix it' }])
})

test('a model that is gone gives way to one of the same provider; a removed key to none', async () => {
  const discoveredModels = byProvider((id) => (id === 'ollama' ? [LOCAL] : []))
  const { chats } = await start({ provider: 'openai', model: 'gone', discoveredModels })
  await sendPrompt('One')
  await removeKey('openai')
  // Without its key OpenAI has no usable model. The local one is on offer but isn't taken unasked,
  // so `chats` stays at one request.
  await sendPrompt('Two')
  expect(chats).toMatchObject([{ provider: 'openai', model: 'gpt-4.1' }])
  expect(settings().statusMessage?.text).toBe('Removed OpenAI API key from Keychain.')
})

test('a choice counts before it is stored', async () => {
  const discoveredModels = byProvider((id) => (id === 'ollama' ? [LOCAL] : []))
  // This reply never comes, so the provider seen in the chat can only stem from what `chooseModel`
  // set at once.
  const updateConfig = () => createLateReply<AiConfig>().reply
  const { chats } = await start({ provider: 'openai', discoveredModels }, { updateConfig })
  // Not awaited, as it would never return.
  void chooseModel(LOCAL)
  await sendPrompt('Private')
  expect(chats).toMatchObject([{ provider: 'ollama' }])
})

test('a text that nobody has opened or typed is no work at hand', async () => {
  const { workbench } = await start()
  const sqlAtHand = () => findWorkAtHand(workbench(), true).sql
  expect(sqlAtHand()).toBe('')
  workbench().createSqlTab('Monthly', 'SELECT 1')
  expect(sqlAtHand()).toBe('SELECT 1')
  // After closing, the text must no longer count as work, or it would be sent unseen. Typing into
  // the SQL tab brings it back.
  workbench().closeWorkspaceTab(workbench().activeTabId)
  expect(sqlAtHand()).toBe('')
  workbench().updateSqlTabContent(workbench().activeSqlTabId, 'SELECT 2')
  expect(sqlAtHand()).toBe('SELECT 2')
})

test('what was not saved is not reported as saved', async () => {
  await start()
  // Set after `start`, which prepares the workbench anew.
  useWorkbenchStore.setState({ secretEncryptionAvailable: false })
  setDraftKey('grok', 'xai-1')
  await saveAndRefreshModels('save')
  expect(settings().statusMessage?.text).toContain('kept until the program ends')
  // The key reached the back end, so its field is emptied even though it isn't kept for good.
  expect(settings().draftKeys.grok).toBe('')

  // The keys can still be saved here, but storing the config fails, so the settings must stay open
  // and show the error.
  await start({}, { updateConfig: () => Promise.reject(new Error('Disk full')) })
  await saveAndRefreshModels('save')
  expect(settings()).toMatchObject({ statusMessage: { text: 'Disk full' }, configCollapsed: false })
  await chooseModel(LOCAL)
  expect(settings().statusMessage).toEqual({
    text: 'The choice could not be saved: Disk full',
    tone: 'error',
  })
})

test("a sandbox's query is asked about with the sandbox's schema; excluded, nothing of it is sent", async () => {
  const { workbench, chats } = await start({ provider: 'openai' })
  // The tab has a connection of its own, which differs from the active one, `a`.
  workbench().createSqlTab('Joined', 'SELECT 1', SANDBOX)
  await sendPrompt('One')
  await toggleActiveQuery()
  await sendPrompt('Two')
  // The first request goes to the tab's connection. With the query excluded, the second goes to
  // `a`, and its history has the first question and its failure.
  expect(chats).toMatchObject([
    { connectionId: 'federation:s', currentSql: 'SELECT 1', currentSqlTitle: 'Joined', history: [] },
    { connectionId: 'a', history: [{ content: 'One' }, { content: 'No answer' }] },
  ])
  // `toMatchObject` ignores additional fields, so the whole request is searched for traces of the
  // query.
  expect(JSON.stringify(chats[1])).not.toMatch(/SELECT|Joined/)
})

test('without a connection nothing is sent or added', async () => {
  const { chats } = await start({ provider: 'openai' })
  // The model is usable here, so the missing connection alone stops the question.
  useWorkbenchStore.setState({ activeConnectionId: null })
  await sendPrompt('Hello')
  expect([chats, conversation().turns]).toEqual([[], []])
  expect(toastTexts()).toEqual(['Connect to a database first so the assistant can read your schema'])
})

test('a draft replaces only the text in front, and only one of its own database', async () => {
  const { workbench } = await start()
  const mine = workbench().createSqlTab('Mine', 'unsaved')
  // With the wizard in front, the first draft must get a tab of its own and leave `Mine` as it is.
  workbench().setActiveView('wizard')
  insertDraft('first', SHOP)
  expect(titleInFront()).toBe('AI_Draft')
  const draft = shownSqlTab(workbench()).id
  // The draft's tab is now in front and has the same database, so its text is replaced. The third
  // draft is for another database and opens a new tab.
  insertDraft('second', SHOP)
  insertDraft('third', SANDBOX)
  const textOf = (tabId: string) => workbench().sqlTabs.find(({ id }) => id === tabId)?.sql
  expect([textOf(mine), textOf(draft)]).toEqual(['unsaved', 'second'])
  expect(shownSqlTab(workbench())).toMatchObject({ sql: 'third', connectionId: SANDBOX.connectionId })

  await openDraftInWizard('third', SANDBOX)
  expect(workbench()).toMatchObject({ wizardConnectionId: 'federation:s', wizardIr: { dialect: 'duckdb' } })
})

test.each([
  ['', undefined],
  ['http://LOCALHOST:11434/', undefined],
  ['localhost:11434', undefined],
  ['192.168.1.5:11434', '192.168.1.5:11434'],
  ['http://127.0.0.2', undefined],
  ['http://[::1]:11434', undefined],
  ['http://gpu.example.com:11434', 'gpu.example.com:11434'],
  ['http://127.0.0.1.example.com', '127.0.0.1.example.com'],
  ['http://localhost@example.com', 'example.com'],
  ['no address', 'http://no address'],
])('the remote host of "%s" is %s', (url, host) => {
  expect(findRemoteOllamaHost(url)).toBe(host)
})
