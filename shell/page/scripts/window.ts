// Runs in every page of a window, before the application's own script.
import { followStoppedKeys } from './engineKeys'
import { offerGrips } from './grips'
import { replaceMenu } from './menu'
import { report } from './report'

function reportWindow() {
  for (const type of ['focus', 'blur', 'resize'] as const)
    addEventListener(type, () => report(type))
  // Which element takes the keyboard from the page is known only after the event.
  const tellKeyboard = () => report('keyboard', document.activeElement?.localName === 'iframe')
  for (const type of ['focus', 'blur']) addEventListener(type, () => setTimeout(tellKeyboard))
  document.addEventListener('fullscreenchange', () => report('resize'))
  document.addEventListener('visibilitychange', () => report('visibilitychange'))
  // Every close is put to the shell, which may refuse it.
  addEventListener('beforeunload', (event) => event.preventDefault())
}

replaceMenu()
followStoppedKeys()
reportWindow()
offerGrips()
