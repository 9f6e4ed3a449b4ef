export interface TemplateTab {
  name: string
  /** Where templates can change while a dialog is open, it tells the host which one was meant. */
  id?: string
  /** The template can neither be renamed nor deleted. */
  isBuiltIn?: boolean
}

/** What the strips of the screens say and do differently. */
export interface StripRules {
  /** The caption of the button for a new template; without one it is a symbol. */
  createButton?: string
  copyButton: string
  copyTitle: string
  /** Said in place of one template too many. */
  limitMessage: string
  /** The limit's message comes before a name is asked for, not after. */
  checksLimitFirst?: boolean
  /** Renaming takes the name that the template has. */
  acceptsOwnName?: boolean
}

export const MOST_TEMPLATES = 20

/** "模板1", or the next one that is not taken. */
export function freeTemplateName(names: readonly string[], stem = '模板'): string {
  for (let number = 1; ; number++) if (!names.includes(stem + number)) return stem + number
}
