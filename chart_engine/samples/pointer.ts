import type { AnyContainer } from '../facade/builders'

export type At = readonly [x: number, y: number]

/** The mouse, the fingers and the keys of a test, on a canvas in the corner of the page. */
export function userOf(chart: AnyContainer) {
  const canvas = chart.UIElement
  function mouse(type: string, [clientX, clientY]: At, button = 0) {
    const event = new MouseEvent(type, {
      clientX,
      clientY,
      button,
      bubbles: true,
      cancelable: true,
    })
    canvas.dispatchEvent(event)
  }
  const drag = (from: At, ...way: At[]) => {
    mouse('mousedown', from)
    for (const at of way) mouse('mousemove', at)
    mouse('mouseup', way.at(-1) ?? from)
  }
  return {
    mouse,
    drag,
    click(at: At) {
      mouse('mousemove', at)
      drag(at)
    },
    key: (key: string) =>
      canvas.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true })),
    /** Answers whether the page may use the event. */
    touch(phase: 'start' | 'move' | 'end', ...fingers: At[]): boolean {
      const touches = fingers.map(([x, y]) => ({ clientX: x, clientY: y, pageX: x, pageY: y }))
      const event = new Event(`touch${phase}`, { cancelable: true })
      return canvas.dispatchEvent(Object.assign(event, { touches }))
    },
    menu: () => [...canvas.parentElement!.querySelectorAll<HTMLElement>('.context-menu-item')],
    choose(text: string) {
      this.menu()
        .find((entry) => entry.textContent === text)!
        .click()
    },
  }
}
