import { onScopeDispose, ref } from 'vue'
import { getColorByLessName, getElementById } from '@/app_shell/utils/domUtils'

/** Answers the colour of a style variable, also of one written as "var(--name)". Any other text is a colour already. */
export type SkinColor = (name: string) => string

/** For canvases, which know no style variables. What reads a colour is run again with a new skin or colour of rises. */
export function useSkinColors(): SkinColor {
  // Asking for a style makes the page lay itself out: once for each skin is enough.
  const known = new Map<string, string>()
  const changes = ref(0)
  const observer = new MutationObserver(() => {
    known.clear()
    changes.value++
  })
  const root = getElementById('app')
  if (root) observer.observe(root, { attributeFilter: ['class'] })
  onScopeDispose(() => observer.disconnect())

  return (name) => {
    void changes.value
    const variable = /--[\w-]+/.exec(name)?.[0]
    if (!variable) return name
    if (!known.has(variable)) known.set(variable, getColorByLessName(variable))
    return known.get(variable)!
  }
}
