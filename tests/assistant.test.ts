import { once } from 'node:events'
import { createServer } from 'node:http'
import { json } from 'node:stream/consumers'
import type { Page } from 'playwright-core'
import { expect, onTestFinished, test } from 'vitest'
import { shareWindow } from './support/window'

const { openDatabase } = shareWindow()

const SHOP = `
  CREATE TABLE Customers (Id INTEGER PRIMARY KEY, Name TEXT NOT NULL);
  INSERT INTO Customers VALUES (1, 'Ada Lovelace')`

/** Plays Ollama. A reply that is a number is a status. */
const serveModel = async (page: Page, replies: (string | number)[]) => {
  const chats: string[] = []
  const server = createServer(async (request, response) => {
    if (request.url === '/api/tags') return response.end('{"models":[{"name":"coder"}]}')
    chats.push(JSON.stringify(await json(request)))
    const content = replies.shift()
    if (typeof content === 'number') return response.writeHead(content).end('out of memory')
    return response.end(JSON.stringify({ choices: [{ message: { content } }] }))
  }).listen(0, '127.0.0.1')
  await once(server, 'listening')
  onTestFinished(async () => {
    server.close()
    await page.evaluate(() =>
      window.workbench.ai.updateConfig({ model: '', discoveredModels: { ollama: [] } }),
    )
  })
  const address = server.address()
  return { url: `http://127.0.0.1:${typeof address === 'object' && address?.port}`, chats }
}

const drawerOf = (page: Page) => {
  const drawer = page.getByRole('complementary', { name: 'Query Assistant' })
  return { drawer, press: (name: string) => drawer.getByRole('button', { name, exact: true }).click() }
}

test('a local model is set up and asked, and its draft opens without running', async () => {
  const page = await openDatabase(SHOP)
  const { drawer, press } = drawerOf(page)
  const { url, chats } = await serveModel(page, [
    500,
    '<b>All</b> of them:\n```sql\nSELECT Name FROM Customers\n```',
  ])
  await page.getByRole('button', { name: 'Ask AI to summarize this schema' }).click()
  await drawer.getByLabel('Local Ollama (No key needed)').fill(url)
  await press('Save keys')
  await drawer.getByText('Local Ollama · coder').waitFor()
  await drawer.getByText('100% Offline via Local Ollama').waitFor()

  await press('Inspect Payload')
  await press('Expand inspector')
  const inspector = page.getByRole('dialog', { name: 'AI Context Inspector' })
  const shown = await inspector.getByRole('figure', { name: 'Schema context' }).textContent()
  expect(shown).toContain('Name TEXT NOT NULL')
  await page.keyboard.press('Escape')
  await press('Hide Payload')
  expect(chats).toEqual([])

  const input = drawer.getByRole('textbox', { name: 'Ask the assistant' })
  await input.fill('Who buys?')
  await input.press('Enter')
  await drawer.getByText('Ollama request failed (500): out of memory').waitFor()
  await input.fill('Once more')
  await press('Send prompt')
  await drawer.getByText('<b>All</b> of them:').waitFor()
  expect(chats[1]).toContain(JSON.stringify(shown).slice(1, -1))
  expect(chats[1]).toContain('Who buys?')

  await press('Close Query Assistant')
  await page.getByRole('button', { name: 'Ask AI', exact: true }).click()
  await press('Insert into Editor')
  await page.getByRole('tab', { name: 'AI_Draft' }).waitFor()
  await expect.poll(() => page.locator('.cm-content').textContent()).toBe('SELECT Name FROM Customers')
  expect(await page.getByRole('grid').count()).toBe(0)
  await press('Open in Wizard')
  await page.locator('.react-flow__node', { hasText: 'Customers' }).waitFor()
})

test('a failed query goes to the assistant, and the fix is one edit that can be undone', async () => {
  const page = await openDatabase(SHOP)
  const { drawer, press } = drawerOf(page)
  const { url, chats } = await serveModel(page, ['```sql\nSELECT Name FROM Customers\n```'])
  await page.evaluate((ollamaBaseUrl) => window.workbench.ai.updateConfig({ ollamaBaseUrl }), url)
  await page
    .getByRole('button', { name: /New (SQL )?Query/i })
    .first()
    .click()
  const editor = page.locator('.cm-content')
  await editor.fill('SELECT json(Name) FROM Customers')
  await page.keyboard.press('Control+Enter')
  await page.getByRole('button', { name: 'Ask AI to Fix' }).click()
  await drawer.getByText('The error text may quote values from your data.').waitFor()

  await drawer.getByText('Draft only').waitFor()
  await press('Inspect Payload')
  await drawer.getByText('an error that may quote values').waitFor()
  expect(await drawer.getByText('containsRowData').count()).toBe(0)

  await press('Insert into Editor')
  expect(chats).toEqual([expect.stringMatching(/SELECT json\(Name\) FROM Customers.*malformed JSON/)])
  await expect.poll(() => editor.textContent()).toBe('SELECT Name FROM Customers')
  await editor.press('Control+z')
  await expect.poll(() => editor.textContent()).toBe('SELECT json(Name) FROM Customers')
})
