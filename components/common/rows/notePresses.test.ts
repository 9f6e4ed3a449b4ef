// @vitest-environment happy-dom
import { expect, it } from 'vitest'
import { childAt, notePresses } from './notePresses'

it('tells the row on which a double-click began, though a new one has pushed it on', () => {
  document.body.innerHTML = '<ul><li>a</li><li>b</li></ul>'
  const list = document.querySelector('ul')!
  const rowOf = notePresses(list, (event) => list.children[childAt(list, event)]?.textContent)
  const opened: unknown[] = []
  list.addEventListener('dblclick', (event) => opened.push(rowOf(event)))
  // The second child is looked up at each call: it is b at first, and a once an empty row stands
  // on top.
  const tell = (type: string, detail: number) =>
    list.children[1]!.dispatchEvent(new MouseEvent(type, { bubbles: true, detail }))

  tell('mousedown', 1)
  list.prepend(document.createElement('li'))
  tell('mousedown', 2)
  tell('dblclick', 2)
  // A detail of 1 begins a new gesture, so a replaces the b that was kept.
  tell('mousedown', 1)
  tell('dblclick', 2)
  expect(opened).toEqual(['b', 'a'])
})
