import { nextTick, shallowRef } from 'vue'
import { within } from '../utils/timing'
import { sinceNewestJump } from './order'

/** In ms. What comes later comes to a user who has given it up. */
export const PATIENCE = 3_000

/** What was chosen and is still to come, such as to a form. Whoever goes on meanwhile goes on with that. */
export function createChoices() {
  const last = shallowRef<Promise<boolean>>()

  return {
    areComing: () => !!last.value,

    /** A choice ends when it is there, or with false where nothing was found. */
    follow(choice: Promise<boolean | undefined>) {
      const all = Promise.allSettled([choice, last.value]).then((ends) => {
        if (last.value === all) last.value = undefined
        return ends.some((end) => end.status === 'fulfilled' && end.value)
      })
      last.value = all
    },

    /** Waits for all of them, and answers false if nothing has come. */
    async arrived() {
      let hasCome = true
      while (last.value) hasCome = await last.value
      await nextTick()
      return hasCome
    },
  }
}

export type Choices = ReturnType<typeof createChoices>

const choices = createChoices()
let isNewest = sinceNewestJump()

/** The security that the quote view is to show next: keys and presses that follow a choice mean that one. */
export const nextSecurity = {
  ...choices,
  follow(choice: Promise<boolean>) {
    isNewest = sinceNewestJump()
    choices.follow(within(PATIENCE, choice))
  },
  /** False for a user who has gone elsewhere since. */
  isMeant: () => choices.areComing() && isNewest(),
}
