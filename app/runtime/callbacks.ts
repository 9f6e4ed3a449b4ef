import { onPageGone } from './bridge/pages'

/** Callbacks that are called in the order they came, until their page goes. */
export function createCallbacks<T>() {
  let callbacks: ((value: T) => void)[] = []
  onPageGone((isTheirs) => {
    callbacks = callbacks.filter((callback) => !isTheirs(callback))
  })
  return {
    add(callback: unknown) {
      if (typeof callback === 'function') callbacks.push(callback as (value: T) => void)
    },
    call(value: T) {
      for (const callback of callbacks) callback(value)
    },
  }
}
