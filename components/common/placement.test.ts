/*
 * Checks by plain numbers, without a document, where lists, menus and submenus open on a page of
 * 1000 by 600. Each function gets the place of what was pressed, the size of what opens and the
 * size of the page, and answers the left and top of the opened part.
 */
import { expect, test } from 'vitest'
import { atButton, atPointer, besideLine, type ListPosition } from './placement'

const page = { width: 1000, height: 600 }

// Below the button, top is 100 + 20 + 4 = 124. The middle is 300 + 20 - 100 = 220, and the right
// edges meet at 340 - 200 = 140.
test.each<[ListPosition, object]>([
  ['bottom', { left: 300, top: 124 }],
  ['bottomMiddle', { left: 220, top: 124 }],
  ['bottomRight', { left: 140, top: 124 }],
  ['top', { left: 300, top: 20 }],
  ['topRight', { left: 140, top: 20 }],
  ['right', { left: 350, top: 100 }],
])('a list opens %s of its button', (position, point) => {
  const button = { left: 300, top: 100, width: 40, height: 20 }
  expect(atButton(button, { width: 200, height: 80 }, page, position, 4)).toEqual(point)
})

test('a list stays inside the page', () => {
  const button = { left: 980, top: 580, width: 20, height: 20 }
  const list = { width: 200, height: 80 }
  // Held at the page's edges: 1000 - 200 = 800 and 600 - 80 = 520.
  expect(atButton(button, list, page, 'bottom')).toEqual({ left: 800, top: 520 })
})

// Near the right edge the menu ends at the pointer, 900 - 160 = 740. Near the bottom it ends with
// the page, 600 - 200 = 400, and if there is room it stands 5 to the right of the pointer.
test.each([
  ['in the open', { left: 100, top: 100 }, { left: 100, top: 100 }],
  ['near the right edge', { left: 900, top: 100 }, { left: 740, top: 100 }],
  ['near the bottom', { left: 100, top: 550 }, { left: 105, top: 400 }],
  ['in the corner', { left: 900, top: 550 }, { left: 740, top: 400 }],
])('a menu opened %s', (_, pointer, point) => {
  expect(atPointer(pointer, { width: 160, height: 200 }, page)).toEqual(point)
})

test('a submenu moves up and to the other side where there is no room', () => {
  const menu = { width: 150, height: 200 }
  const line = { left: 700, top: 100, width: 120, height: 20 }
  // The submenu overlaps its line by 1: 700 + 120 - 1 = 819, and on the other side 860 - 150 + 1 =
  // 711.
  expect(besideLine(line, menu, page)).toEqual({ left: 819, top: 100 })
  expect(besideLine({ ...line, left: 860, top: 500 }, menu, page)).toEqual({ left: 711, top: 400 })
})
