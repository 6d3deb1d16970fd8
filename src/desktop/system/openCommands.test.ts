/*
 * Compares the commands as data and starts none of them. For macOS and Linux the whole command
 * line is checked; for Windows, that the target sits in the environment variable and nowhere in
 * the arguments.
 */
import { expect, test } from 'vitest'
import { openAddressCommand, openPathCommand, type SystemCommand, showInFolderCommands } from './openCommands'

/**
 * Both samples are full of characters that a shell or PowerShell could read as its own, such as
 * `&`, `%`, `$(`, quotes and brackets.
 */
const ADDRESS = 'https://example.com/?a=1&b=%25TEMP%25'
const WINDOWS_PATH = `C:\\R&D 100%TEMP%\\it's $(calc) [1].xlsx`

// In the last row the comma of the name has to arrive as `%2C`, since `dbus-send` would split the
// list there.
test.each<[string, SystemCommand[], string[]]>([
  ['address, macOS', [openAddressCommand('darwin', ADDRESS)], [`open ${ADDRESS}`]],
  ['address, Linux', [openAddressCommand('linux', ADDRESS)], [`xdg-open ${ADDRESS}`]],
  ['path, macOS', [openPathCommand('darwin', '/a b/-c')], ['open /a b/-c']],
  ['path, Linux', [openPathCommand('linux', '/a b/-c')], ['xdg-open /a b/-c']],
  ['show, macOS', showInFolderCommands('darwin', '/a b/-c'), ['open -R /a b/-c']],
  [
    'show, Linux',
    showInFolderCommands('linux', '/a b/50%, "c".csv'),
    [
      'dbus-send --session --print-reply --dest=org.freedesktop.FileManager1 /org/freedesktop/FileManager1 ' +
        'org.freedesktop.FileManager1.ShowItems array:string:file:///a%20b/50%25%2C%20%22c%22.csv string:',
      'xdg-open /a b',
    ],
  ],
])('%s', (_, commands, lines) => {
  expect(commands.map(({ program, args }) => [program, ...args].join(' '))).toEqual(lines)
})

test.each<[string, SystemCommand[], string]>([
  ['address', [openAddressCommand('win32', ADDRESS)], ADDRESS],
  ['path', [openPathCommand('win32', WINDOWS_PATH)], WINDOWS_PATH],
  ['show', showInFolderCommands('win32', WINDOWS_PATH), `/select,"${WINDOWS_PATH}"`],
])('%s, Windows: nothing of it is in the command', (_, [command], target) => {
  expect(command?.env).toEqual({ TESSAREL_TARGET: target })
  // The pattern has no room for quotes, `&`, `%`, brackets or backslashes, so a target pasted into
  // the script would fail it.
  expect(command?.args.join(' ')).toMatch(/^[\w$:. -]+$/)
})
