/** The document, the window and the timers. A component hears events with `useListener`. @public */

type EventOptions = boolean | AddEventListenerOptions

/** The value of a style variable under the current skin; empty for one that the skin does not have. */
export function getColorByLessName(name: string): string {
  const root = document.getElementById('app')
  return root ? getComputedStyle(root).getPropertyValue(name).trim() : ''
}

export const bindDocumentEvent = <Type extends keyof DocumentEventMap>(
  type: Type,
  handler: (event: DocumentEventMap[Type]) => void,
  options?: EventOptions,
) => document.addEventListener(type, handler, options)

export const removeDocumentEvent = <Type extends keyof DocumentEventMap>(
  type: Type,
  handler: (event: DocumentEventMap[Type]) => void,
  options?: EventOptions,
) => document.removeEventListener(type, handler, options)

export const bindWindowEvent = <Type extends keyof WindowEventMap>(
  type: Type,
  handler: (event: WindowEventMap[Type]) => void,
  options?: EventOptions,
) => window.addEventListener(type, handler, options)

export const removeWindowEvent = <Type extends keyof WindowEventMap>(
  type: Type,
  handler: (event: WindowEventMap[Type]) => void,
  options?: EventOptions,
) => window.removeEventListener(type, handler, options)

export const getElementsByClassName = (name: string) => document.getElementsByClassName(name)
export const getElementById = (id: string) => document.getElementById(id)
export const createElement = <Tag extends keyof HTMLElementTagNameMap>(tag: Tag) =>
  document.createElement(tag)
export const querySelector = <Found extends Element = HTMLElement>(selector: string) =>
  document.querySelector<Found>(selector)
export const querySelectorAll = <Found extends Element = HTMLElement>(selector: string) =>
  document.querySelectorAll<Found>(selector)

export const createResizeObserver = (callback: (entries: ResizeObserverEntry[]) => void) =>
  new ResizeObserver((entries) => callback(entries))

export const requestAnimationFrame = (callback: FrameRequestCallback) =>
  window.requestAnimationFrame(callback)
export const cancelAnimationFrame = (id: number) => window.cancelAnimationFrame(id)

// One id space serves both kinds of timer: either function stops a timer of either kind.
export const setInterval = (callback: () => void, period?: number) =>
  window.setInterval(callback, period)
export const setTimeout = (callback: () => void, delay?: number) =>
  window.setTimeout(callback, delay)
export const clearInterval = (id?: number) => window.clearInterval(id)
export const clearTimeout = clearInterval

export const getDevicePixelRatio = () =>
  typeof window === 'undefined' ? 1 : window.devicePixelRatio || 1

export const getDocumentHeight = () => document.body.clientHeight

/** Calls back whenever the window comes to a screen of another pixel ratio. */
export function addDevicePixelRatioChangeEvent(callback: () => void) {
  const query = window.matchMedia(`(resolution: ${getDevicePixelRatio()}dppx)`)
  // A query knows one ratio only, so every change needs a new one.
  const onChange = () => {
    addDevicePixelRatioChangeEvent(callback)
    callback()
  }
  query.addEventListener('change', onChange, { once: true })
}

let keyFrames: HTMLStyleElement | undefined

/** Puts a style sheet into the page's one element for generated animations, in place of the last. */
export function addKeyFrame(text: string) {
  if (!keyFrames) {
    keyFrames = document.createElement('style')
    document.head.append(keyFrames)
  }
  keyFrames.textContent = text
}
