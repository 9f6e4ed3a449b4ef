import { expect, it } from 'vitest'
import type { Page } from './page'
import { createZoom } from './zoom'

function zoomOfWindow() {
  const session = { send: async () => undefined }
  return createZoom({ session } as unknown as Page, async () => 1)
}

it('returns to the size that the application has set', async () => {
  const zoom = zoomOfWindow()
  await zoom.set(1.3)
  await zoom.step(-1)
  expect(zoom.factor()).toBe(1.18)
  await zoom.reset()
  expect(zoom.factor()).toBe(1.3)
})

it.each([
  ['a notch', [120], 1.1],
  ['three notches that came as one', [360], 1.33],
  ["a finger's smallest moves", [-24, -24, -24], 0.91],
  ['less than that', [24, 24], 1],
  ['a second notch, of which the page reads less', [120, 109], 1.21],
])('follows the wheel: %s', (_, turns, factor) => {
  const zoom = zoomOfWindow()
  turns.forEach(zoom.turn)
  expect(zoom.factor()).toBe(factor)
})
