/*
 * Checks the sanitizer from four sides: a harmless logo must look the same, harmful pieces must
 * vanish from an otherwise good one, some documents must be refused outright, and hostile
 * repetition must not stall it. Expected markup is compared to the letter, so a change in how tags
 * or attributes are written shows up here.
 */
import sharp from 'sharp'
import { expect, test } from 'vitest'
import { sanitizeBrandLogoSvg } from './sanitizeBrandLogoSvg'

/**
 * The inputs below leave out the namespace, and the writer adds it to the root.
 */
const ROOT = '<svg xmlns="http://www.w3.org/2000/svg">'

test('a harmless logo is drawn as before', async () => {
  const logo = `\uFEFF<?xml version="1.0"?>
    <!-- Drawn by hand -->
    <svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" viewBox='0 0 120 40'>
      <metadata><rect width="120" height="40"/></metadata>
      <defs>
        <style><![CDATA[ /* ink */ g > .ink { fill: url('#fade') } ]]></style>
        <linearGradient id="fade"><stop stop-color="#173F70"/><stop offset="1" stop-color="#F5A623"/></linearGradient>
        <circle id="dot" r="4"/>
      </defs>
      <g><path class="ink" d="M2 2\n38 2\t20\r\n38z"/></g>
      <use xlink:href="#dot" x="110" y="8" style="fill: tomato"/>
      <text x="42" y="30" font-size="12">R&amp;D <tspan font-weight="bold">&#169; &amp;lt;</tspan></text>
    </svg>`
  // Comparing raw pixels lets the markup differ as long as the picture doesn't.
  const draw = (svg: string) => sharp(Buffer.from(svg)).raw().toBuffer()
  const sanitized = sanitizeBrandLogoSvg(logo)
  // References are decoded once and escaped again: `&#169;` becomes the sign itself, while
  // `&amp;lt;` stays as it was.
  expect(sanitized).toContain('R&amp;D <tspan font-weight="bold">© &amp;lt;</tspan>')
  expect((await draw(sanitized)).equals(await draw(logo))).toBe(true)
})

// The leading rect keeps the document from being refused for lack of graphics when the whole piece
// is dropped. In the case with two ids the first one wins, and the unclosed `g` is closed along
// with the root.
test.each([
  ['<script>alert(1)</script><a href="#x"><circle/></a><image href="x.png"/>', ''],
  ['<foreignObject><p><b/></p></foreignObject><animate/><svg><circle/></svg>', ''],
  ['<G onload="x()" ID=a id="b" data-x="1">stray', '<g id="a"></g>'],
  [
    '<use href="other.svg#a"/><use href="&#106;ava\nscript:x"/><use href="#a"/>',
    '<use/><use/><use href="#a"/>',
  ],
  ['<line fill="url( \'#a\' )" stroke="url(#a) red" mask="url(//host/m)"/>', '<line fill="url(#a)"/>'],
  ['<line style="fill:url(x.svg#a);stroke:url(x.svg"/>', '<line style="fill:none;stroke:none"/>'],
  ['<line mask="\\75rl(x)" style="mask:image-/**/set(\'x\' 1x)"/>', '<line/>'],
  ['<style>@\\69mport "//host/x.css";</style>', ''],
  ['<style>@import "x.css"; a{behavior:x;b:expression(1)}</style>', '<style>a{b:}</style>'],
  ['<style>a{}<![CDATA[</style><script>]]></style>', '<style>a{}&lt;/style&gt;&lt;script&gt;</style>'],
  ['<g><style>a{}</g>b{}</text>', '<g><style>a{}</style></g>'],
  ["<g id='\">'/>", '<g id="&quot;&gt;"/>'],
])('%s leaves %j', (content, kept) =>
  expect(sanitizeBrandLogoSvg(`<svg><rect/>${content}</svg>`)).toBe(`${ROOT}<rect/>${kept}</svg>`),
)

// The last case has no semicolon after its import, so the CSS rules leave it in place and only the
// final check of the output catches it.
test.each([
  ['<svg>\0</svg>', 'invalid binary null bytes'],
  ['<!DOCTYPE svg [<!ENTITY x SYSTEM "file:///etc/passwd">]><svg/>', 'disallowed DOCTYPE/ENTITY'],
  ['<?xml-stylesheet href="x.css"?><svg/>', 'disallowed xml-stylesheet'],
  ['<svgx/>', 'missing root <svg> element'],
  ['<svg><![CDATA[', 'Malformed CDATA section'],
  ['<svg><rect id="></svg>', 'unclosed XML tag'],
  ['<svg></svg><rect/>', 'could not be sanitized'],
  ['<svg><defs/><script><rect/></script></svg>', 'no safe vector graphics'],
  ['<svg><rect/><style>@import "x.css"</style></svg>', 'post-sanitization security verification'],
])('%j is refused', (svg, error) => expect(() => sanitizeBrandLogoSvg(svg)).toThrow(error))

// A search that starts again at every opening sign would take minutes for each of these.
test.each(['<!--x>', '<?xml >', '<g></a></text>', '/* ', '@charset ', 'expression(', 'url(', '&amp;'])(
  'two megabytes of %j come to an end',
  (piece) => {
    // Two million characters stay below the limit of 2,097,152 bytes, so the size check can't end
    // the test early.
    const flood = piece.repeat(2_000_000 / piece.length)
    expect(sanitizeBrandLogoSvg(`<svg><rect/><style>${flood}</style></svg>`)).toMatch(/^<svg/)
  },
)
