/**
 * Hears "silent" when a request has had no answer, and "heard" when any server speaks after that. A silent line is
 * noticed by whoever asks for something first; everybody else learns it here.
 */
export const servers = new EventTarget()

let isSilent = false

export function noteSilence() {
  isSilent = true
  servers.dispatchEvent(new Event('silent'))
}

/** Called for all that comes. */
export function noteAnswer() {
  if (!isSilent) return
  isSilent = false
  servers.dispatchEvent(new Event('heard'))
}
