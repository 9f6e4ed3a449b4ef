/** What the user opens last stays in front, however late the rest is ready. */

let newest: object = {}

/** Answers whether the user has opened nothing else since. */
export function sinceNewestJump() {
  const own = newest
  return () => own === newest
}

/** The user opens something, or goes to another tab. */
export function beginJump() {
  newest = {}
  return sinceNewestJump()
}

/** Opens what the user had asked for before he opened something else. */
export function jumpBehind(open: () => void) {
  const inFront = newest
  open()
  newest = inFront
}
