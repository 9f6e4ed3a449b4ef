/*
 * Runs createFrame against fake engines and checks the bounds and states it settles on. One engine
 * rounds bounds to pixels and back and keeps them between calls; the other merely records the
 * states it is sent. Since the frame sends its changes without waiting, the tests await an answer
 * or a turn of the event loop before they compare.
 */
import { expect, it } from 'vitest'
import type { Send } from '../engine/connection'
import { createFrame } from './frame'

/** The whole units that a length touches, when each of its own is `scale` of them. */
function outwards([start, length]: [number, number], scale: number): [number, number] {
  const from = Math.floor(start * scale)
  return [from, Math.ceil((start + length) * scale) - from]
}

/** An engine that gives a window the pixels which its bounds touch, and tells the bounds which those touch. */
function engineAt(scale: number, windowState = 'normal') {
  let across: [number, number]
  let down: [number, number]
  const answers: Record<string, (request: { bounds: Record<string, number> }) => object> = {
    'Browser.getWindowForTarget': () => ({ windowId: 1 }),
    'Browser.setWindowBounds'({ bounds: { left = 0, top = 0, width = 0, height = 0 } }) {
      across = outwards([left, width], scale)
      down = outwards([top, height], scale)
      return {}
    },
    'Browser.getWindowBounds'() {
      // At 1.25 a start of 107 and a length of 360 become 133 and 451 pixels, which come back as
      // 106 and 362: just within what the frame still takes for the same place.
      const [left, width] = outwards(across, 1 / scale)
      const [top, height] = outwards(down, 1 / scale)
      return { bounds: { left, top, width, height, windowState } }
    },
  }
  return (async (name: string, request: never) => answers[name]!(request)) as Send
}

it.each([1, 1.25, 1.5, 2])(
  'keeps the size of a window that moves at a scale of %f',
  async (scale) => {
    const start = { x: 100, y: 100, width: 360, height: 240 }
    const frame = createFrame(engineAt(scale), '', start, {})
    // The engine has no bounds to tell until some have been set, so this must precede the first
    // refresh.
    frame.applyBounds()
    for (let move = 1; move <= 9; move++) {
      await frame.refresh()
      const { x, y } = frame.getBounds()
      frame.setBounds({ x: x + 7, y: y + 3 })
    }
    await frame.refresh()
    expect(frame.getBounds()).toEqual({ x: 163, y: 127, width: 360, height: 240 })
  },
)

it.each([
  ['', 'normal'],
  [', as a busy engine tells', 'minimized'],
])('comes back where the desktop has moved it%s', async (_, windowState) => {
  const send = engineAt(1, windowState)
  const frame = createFrame(send, '', { x: 100, y: 100, width: 360, height: 240 }, {})
  const moved = { left: 250, top: 180, width: 360, height: 240, windowState: 'normal' as const }
  // Goes past the frame, which can learn of the move only by asking after taken().
  await send('Browser.setWindowBounds', { windowId: 1, bounds: moved })
  frame.taken()
  await frame.learned()
  expect(frame.getBounds()).toEqual({ x: 250, y: 180, width: 360, height: 240 })
})

it('brings a maximised window forward without shrinking it', async () => {
  const states: unknown[] = []
  const send = (async (name: string, request?: { bounds?: { windowState?: string } }) => {
    if (name === 'Browser.setWindowBounds') states.push(request?.bounds?.windowState)
    return { windowId: 1 }
  }) as Send
  const frame = createFrame(send, '', { x: 0, y: 0, width: 360, height: 240 }, {})
  frame.maximize()
  frame.show()
  await new Promise(setImmediate)
  // One comes from maximize() and one from show(); a 'normal' between them would be the shrinking.
  expect(states).toEqual(['maximized', 'maximized'])
})
