/*
 * Checks the chosen folder for each system with made-up environments. As the platform is an
 * argument that also picks the path rules, the Windows cases run on any system.
 */
import { expect, test } from 'vitest'
import { findAppFolder } from './appFolder'

// `XDG_CONFIG_HOME` counts only as an absolute path: the relative `data` falls back to `.config`,
// just like an empty value.
test.each<[NodeJS.Platform, NodeJS.ProcessEnv, string]>([
  ['linux', { HOME: '/home/ada' }, '/home/ada/.config/Tessarel'],
  ['linux', { HOME: '/home/ada', XDG_CONFIG_HOME: '/data' }, '/data/Tessarel'],
  ['linux', { HOME: '/home/ada', XDG_CONFIG_HOME: 'data' }, '/home/ada/.config/Tessarel'],
  ['linux', { HOME: '/home/ada', XDG_CONFIG_HOME: '' }, '/home/ada/.config/Tessarel'],
  ['darwin', { HOME: '/Users/ada' }, '/Users/ada/Library/Application Support/Tessarel'],
  ['darwin', { HOME: '/Users/ada', XDG_CONFIG_HOME: '/data' }, '/data/Tessarel'],
  ['win32', { APPDATA: 'C:\\Users\\ada\\AppData\\Roaming' }, 'C:\\Users\\ada\\AppData\\Roaming\\Tessarel'],
  ['win32', { USERPROFILE: 'C:\\Users\\ada' }, 'C:\\Users\\ada\\AppData\\Roaming\\Tessarel'],
  ['win32', { APPDATA: 'C:\\Roaming', XDG_CONFIG_HOME: 'D:\\data' }, 'D:\\data\\Tessarel'],
])('%s with %j', (platform, env, folder) => {
  expect(findAppFolder(env, platform)).toBe(folder)
})
