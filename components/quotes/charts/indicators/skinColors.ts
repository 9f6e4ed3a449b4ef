import type { Skin } from '@/app_shell/store/settings'
import type { StoredIndicatorParameters } from '@/chart_engine'
import { defaultStyle } from '@/chart_engine/style/defaults'

type Styles = StoredIndicatorParameters['stylesArgs']

const skins: readonly Skin[] = ['white', 'blue']

/** The colours that a skin, worn or not, gives to the lines of indicators. */
function lineColorsOf(skin: Skin): string[] {
  const probe = document.createElement('i')
  probe.className = `theme-${skin}`
  document.body.append(probe)
  const style = getComputedStyle(probe)
  const look = defaultStyle((name) => style.getPropertyValue(name).trim(), 1)
  probe.remove()
  return look.Index.LineColor
}
let known: Set<string> | undefined

/** The settings store every line with its colour. One that a skin gave was not chosen, and changes with the skin. */
export function chosenStyles(styles: Styles): Styles {
  known ??= new Set(skins.flatMap(lineColorsOf))
  return styles.map((style) => (known!.has(style.color) ? { ...style, color: '' } : style))
}
