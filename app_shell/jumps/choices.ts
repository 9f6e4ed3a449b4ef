import { nextTick, shallowRef } from 'vue'

/** In ms. What comes later comes to a user who has given it up. */
export const PATIENCE = 3_000

/** What was chosen and is still to come, such as to a form. Whoever goes on meanwhile goes on with that. */
export function createChoices() {
  const last = shallowRef<Promise<boolean>>()

  return {
    areComing: () => !!last.value,

    /** A choice ends when it is there, or with nothing where nothing was found. */
    follow(choice: Promise<unknown>) {
      const all = Promise.allSettled([choice, last.value]).then((ends) => {
        if (last.value === all) last.value = undefined
        return ends.some((end) => end.status === 'fulfilled' && !!end.value)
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
