/*
 * Checks which layers are asked to close, and in what order, on Escape or a press. Each test
 * stacks layers with open, the lowest first, calls escapeTopLayer or pressOn, and compares the
 * names gathered in asked. That list and the layer store are shared between tests, so both are
 * emptied before each one.
 */
import { beforeEach, expect, test } from 'vitest'
import { escapeTopLayer, type Layer, openLayer, pressOn, useLayers } from './layers'

/**
 * No layer holds this target, so it stands for a place outside them all.
 */
const page = new EventTarget()
let asked: string[] = []

/** Opens a layer that closes when asked, unless it `stays`. Returns something that lies on the layer. */
const open = (name: string, kind: Layer['kind'], stays = false) => {
  const inside = new EventTarget()
  const leave = openLayer({
    kind,
    holds: (target) => target === inside,
    dismiss: () => {
      asked.push(name)
      // leave is assigned by the time this runs, because openLayer only stores the layer.
      if (!stays) leave()
      return !stays
    },
  })
  return inside
}

beforeEach(() => {
  asked = []
  useLayers.setState([], true)
})

test('Escape closes the top layer alone', () => {
  open('dialog', 'modal')
  open('menu', 'floating')
  open('submenu', 'floating')
  expect(escapeTopLayer(page)).toBe(true)
  expect(asked).toEqual(['submenu'])
})

test('Escape goes no further than a layer that stays', () => {
  open('dialog', 'modal')
  open('busy', 'modal', true)
  expect(escapeTopLayer(page)).toBe(true)
  expect(asked).toEqual(['busy'])
})

test('a panel takes only the Escape from inside it', () => {
  const panel = open('panel', 'panel')
  // The only layer is a panel that doesn't hold the page, so nothing is asked and the key is left
  // to the page.
  expect(escapeTopLayer(page)).toBe(false)
  expect(escapeTopLayer(panel)).toBe(true)
  expect(asked).toEqual(['panel'])
})

test('a press closes what lies above the pressed layer', () => {
  open('popover', 'floating')
  const menu = open('menu', 'floating')
  open('submenu', 'floating')
  pressOn(menu)
  expect(asked).toEqual(['submenu'])
})

test('a press on the page closes menus and leaves panels', () => {
  open('popover', 'floating')
  open('panel', 'panel')
  open('menu', 'floating')
  pressOn(page)
  // The top layer is asked first, and the panel between the two is skipped.
  expect(asked).toEqual(['menu', 'popover'])
})

test('a press never reaches through a dialog or a layer that stays', () => {
  open('below', 'floating')
  open('dialog', 'modal')
  open('unsaved', 'floating', true)
  open('menu', 'floating')
  pressOn(page)
  expect(asked).toEqual(['menu', 'unsaved'])
  // The menu has already left, so this cuts off "unsaved" and puts the dialog on top. The second
  // press stops there at once, and "below" is never asked.
  useLayers.setState((layers) => layers.slice(0, 2), true)
  pressOn(page)
  expect(asked).toEqual(['menu', 'unsaved'])
})
