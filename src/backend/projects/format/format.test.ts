/*
 * Checks what a project file's text, hash, path hints and offered file name must look like for
 * given inputs. The tables pair an input with its exact result. A computed hint must also pass
 * isPortableRelativePath, so that the two functions can't drift apart.
 */
import { expect, test } from 'vitest'
import { sanitizeProjectFileName } from '@/shared/projects/projectFile'
import { computePortableRelativePathHint, isPortableRelativePath } from './fileHint'
import { canonicalJsonStringify, computeProjectContentHash } from './projectDocument'

test('the canonical text has index keys first, by number, and the others by their UTF-16 units', () => {
  const value = { name: 1, '\uFFFD': 0, '😀': 0, Name: [undefined, -0], 10: 'a', 2: 'b', gone: undefined }
  expect(canonicalJsonStringify(value)).toBe('{"2":"b","10":"a","Name":[null,0],"name":1,"😀":0,"\uFFFD":0}')
  // An empty object has the text {}, so this pins the hash to exactly these two characters, with
  // no line break.
  expect(computeProjectContentHash({})).toBe(
    '44136fa355b3678a1146ad16f7e8649e94fb4fc21fe77e8310c060f61caaff8a',
  )
})

// Three steps up are the most that a hint takes: /a/x.db seen from /a/b/c/d is ../../../x.db,
// while one folder deeper it has none.
test.each([
  ['/home/u/db/app.sqlite', '/home/u/projects/q4', '../../db/app.sqlite'],
  ['/home/u/q4/data/app.sqlite', '/home/u/q4', './data/app.sqlite'],
  ['/srv/app.sqlite', '/home/u', undefined],
  ['/srv/app.sqlite', '/', './srv/app.sqlite'],
  ['C:\\Data\\Sales\\orders.db', 'c:\\data\\projects', '../Sales/orders.db'],
  ['D:\\data\\orders.db', 'c:\\data', undefined],
  ['/a/x.db', '/a/b/c/d', '../../../x.db'],
  ['/a/x.db', '/a/b/c/d/e', undefined],
  ['x.db', '/a', undefined],
])('%s, seen from %s, is %s', (file, folder, hint) => {
  expect(computePortableRelativePathHint(file, folder)).toBe(hint)
  if (hint) expect(isPortableRelativePath(hint)).toBe(true)
})

test.each([
  '/etc/a.db',
  '//evil/share/a.db',
  'a.db',
  './',
  './/a',
  '../../../../a',
  './a/../../b',
  './C:/a',
  '..\\a',
  './.. /a',
])('the hint %s is not followed', (hint) => expect(isPortableRelativePath(hint)).toBe(false))

test.each([
  ['Q3 / Review: final?', 'Q3-Review-final.omproj'],
  ['My Project.OMPROJ', 'My-Project.omproj'],
  ['a/b', 'a-b.omproj'],
  ['Q4 / Sales: Final.', 'Q4-Sales-Final.omproj'],
  [' <>| ', 'Tessarel-Project.omproj'],
])('a project "%s" is offered the name %s', (name, fileName) => {
  expect(sanitizeProjectFileName(name)).toBe(fileName)
})
