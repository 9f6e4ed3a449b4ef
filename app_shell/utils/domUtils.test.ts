// @vitest-environment happy-dom
import { afterEach, expect, it, vi } from 'vitest'
import { addDevicePixelRatioChangeEvent, addKeyFrame, getDevicePixelRatio } from './domUtils'

// Takes back the stubbed `matchMedia` and pixel ratio, so that they do not reach the next test.
afterEach(() => vi.unstubAllGlobals())

it('notices every change of the pixel ratio, also between two new ones', () => {
  const queries = new Map<string, EventTarget>()
  vi.stubGlobal('matchMedia', (query: string) => {
    queries.set(query, new EventTarget())
    return queries.get(query)
  })
  const moveTo = (ratio: number) => {
    // Fetched before the ratio changes, since the query is filed under the ratio being left.
    const left = queries.get(`(resolution: ${getDevicePixelRatio()}dppx)`)
    vi.stubGlobal('devicePixelRatio', ratio)
    left?.dispatchEvent(new Event('change'))
  }
  const seen: number[] = []
  vi.stubGlobal('devicePixelRatio', 1)
  addDevicePixelRatioChangeEvent(() => seen.push(getDevicePixelRatio()))
  for (const ratio of [1.5, 2, 1]) moveTo(ratio)
  // 2 and the return to 1 are seen only if each change registers a query for the new ratio.
  expect(seen).toEqual([1.5, 2, 1])
})

it('keeps one element for generated animations', () => {
  addKeyFrame('@keyframes a {}')
  addKeyFrame('@keyframes b {}')
  // The second call reuses the element and replaces its text.
  expect(document.head.querySelectorAll('style')).toHaveLength(1)
  expect(document.head.textContent).toBe('@keyframes b {}')
})
