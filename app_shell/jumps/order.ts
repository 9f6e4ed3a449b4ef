/** What the user opens last stays in front, however late the rest is ready. */

let newest: { code?: string } = {}
let isBehind = false

/** Answers whether the user has opened nothing else since. */
export function sinceNewestJump() {
  const own = isBehind ? undefined : newest
  return () => own === newest
}

/** The user opens something, such as a view by its code, or goes to another tab. */
export function beginJump(code?: string) {
  if (!isBehind) newest = { code }
  return sinceNewestJump()
}

/** What the user had asked for before is past if he has opened the same view for something else since. */
export const isPast = (code?: string) => isBehind && !!code && code === newest.code

/** Opens what the user had asked for before he opened something else. */
export function jumpBehind(open: () => void) {
  isBehind = true
  try {
    open()
  } finally {
    isBehind = false
  }
}
