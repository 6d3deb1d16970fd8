import { expect, test } from 'vitest'
import { colorToHex, mixHex, normalizeHexColor, parseColorRgb, rgbToHex } from './color'
import { getContrastingTextColor, getContrastRatio } from './contrast'

test.each([
  [' #abc ', '#AABBCC'],
  ['bad', '#BBAADD'],
  ['abcdef', '#ABCDEF'],
  ['##abc', undefined],
  ['# abc', undefined],
  ['#abcd', undefined],
  ['rgb(1,2,3)', undefined],
  ['', undefined],
  [123, undefined],
])('the hex colour %j is %s', (raw, hex) => {
  expect(normalizeHexColor(raw)).toBe(hex)
})

test.each([
  ['rgb(1,2,3)', [1, 2, 3]],
  ['RGBA(10, 20, 30, 0.5)', [10, 20, 30]],
  [' rgb(10 20 30) ', [10, 20, 30]],
  ['rgb( 1 , 2 3 / 50%)', [1, 2, 3]],
  ['abc', [170, 187, 204]],
  ['rgb(256,0,0)', null],
  ['rgb(1000,0,0)', null],
  ['rgb (1,2,3)', null],
  ['rgb(1,2,3,)', null],
  ['rgb(1.5,2,3)', null],
  ['red', null],
  ['hsl(1 2% 3%)', null],
])('%j is read as %j', (text, rgb) => {
  expect(parseColorRgb(text)).toEqual(rgb)
})

test('channels are rounded and held in range', () => {
  expect(rgbToHex(300, -4, 127.5)).toBe('#FF0080')
})

test('what is no colour becomes the fallback, if that is a hex colour', () => {
  expect(colorToHex('rgb(1 2 3)')).toBe('#010203')
  expect(colorToHex('red', '#fff')).toBe('#FFFFFF')
  expect(colorToHex('red', 'rgb(255,255,255)')).toBe('#0F172A')
})

test('contrast is that of WCAG 2.0', () => {
  expect(getContrastRatio('#000000', '#FFFFFF')).toBe(21)
  expect(getContrastRatio('#FFFFFF', '#0F172A')).toBeCloseTo(17.85, 2)
})

test.each([
  ['#173F70', '#FFFFFF'],
  ['#F5A623', '#0F172A'],
  ['#7B7B7B', '#FFFFFF'],
  ['#7C7C7C', '#0F172A'],
  ['no colour', '#FFFFFF'],
])('on %s the text is %s', (background, text) => {
  expect(getContrastingTextColor(background)).toBe(text)
})

test('text colours of the caller are handed back untouched', () => {
  expect(getContrastingTextColor('#fff', 'rgb(0,0,0)', '#eee')).toBe('rgb(0,0,0)')
})

test.each([
  ['#000000', '#FFFFFF', 0.5, '#808080'],
  ['#123456', '#FFFFFF', Number.NaN, '#123456'],
  ['#123456', '#FFFFFF', 7, '#FFFFFF'],
  ['no colour', 'none either', 0.2, '#333333'],
])('%s mixed with %s at %s is %s', (a, b, ratio, mixed) => {
  expect(mixHex(a, b, ratio)).toBe(mixed)
})
