/**
 * Tells the newest of overlapping requests from those that it replaces: their signal has aborted, and what they still
 * answer changes nothing.
 */
export function latestOnly() {
  let handle = new AbortController()
  let isOpen = false

  function cancel() {
    handle.abort()
    isOpen = false
  }

  return {
    cancel,
    begin() {
      cancel()
      handle = new AbortController()
      isOpen = true
      return handle
    },
    /** The request has its answer. Answers whether that still counts. */
    end(request: AbortController) {
      if (request.signal.aborted) return false
      isOpen = false
      return true
    },
    isOpen: () => isOpen,
  }
}
