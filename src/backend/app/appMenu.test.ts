/*
 * Builds the application menu for several platforms and build types and checks what it shows and
 * what a command does. Two cases reduce each menu to its labels, with dashes for separators, so
 * that order can be compared as plain lists. The last runs a command against a test desktop and
 * reads the calls recorded there.
 */
import { expect, test } from 'vitest'
import { createTestDesktop } from '@/desktop/testing/testDesktop'
import { buildAppMenu } from './appMenu'

const desktop = createTestDesktop()

const build = (isMac: boolean, isDevelopment: boolean) =>
  buildAppMenu(() => desktop.window, { isMac, isDevelopment })

const labels = (isMac: boolean, isDevelopment: boolean) =>
  build(isMac, isDevelopment).map(({ label, items }) => [
    label,
    ...items.map((item) => (item.kind === 'separator' ? '-' : item.label)),
  ])

test('the File menu ends with Exit; macOS has it in a menu of its own', () => {
  expect(labels(false, false)[0]).toEqual([
    'File',
    'New Connection…',
    '-',
    'Open Project…',
    'Save Project As…',
    '-',
    'Exit',
  ])
  const [product, file] = labels(true, false)
  expect(product?.at(-1)).toBe('Quit Tessarel')
  expect(file?.at(-1)).toBe('Save Project As…')
})

test('only a development build can be reloaded and inspected', () => {
  const view = (isDevelopment: boolean) => labels(false, isDevelopment).find(([label]) => label === 'View')
  expect(view(false)?.[1]).toBe('Actual Size')
  expect(view(true)?.slice(1, 6)).toEqual([
    'Reload',
    'Force Reload',
    'Toggle Developer Tools',
    '-',
    'Actual Size',
  ])
})

test('a command comes to the front and goes to the page; without a window it is dropped', async () => {
  // Index 2 is `Open Project…`, after `New Connection…` and a separator.
  const openProject = build(false, false)[0]?.items[2]
  const run = () => openProject?.kind === 'command' && openProject.run()
  // No window is open yet, so this run must leave no call behind; the calls expected below come
  // from the second run alone.
  run()
  await desktop.openWindow()
  run()
  expect(desktop.calls).toEqual([['focus'], ['send', 'project:menuAction', 'open']])
})
