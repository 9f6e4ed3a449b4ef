/** What the user opens last stays in front, however late the rest is ready. */

let newest: object = {}
let isBehind = false

/** Answers whether the user has opened nothing else since. */
export function sinceNewestJump() {
  const own = isBehind ? undefined : newest
  return () => own === newest
}

/** The user opens something, or goes to another tab. */
export function beginJump() {
  if (!isBehind) newest = {}
  return sinceNewestJump()
}

/** Opens what the user had asked for before he opened something else. */
export function jumpBehind(open: () => void) {
  isBehind = true
  try {
    open()
  } finally {
    isBehind = false
  }
}
