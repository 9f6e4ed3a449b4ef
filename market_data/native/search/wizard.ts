// The worker that searches all securities and hot keys, so that the page need not.
import type { WizardAnswer, WizardInitMessage, WizardSearchMessage } from './messages'
import { createWizardSearch } from './wizardSearch'

const { init, search } = createWizardSearch()

addEventListener('message', ({ data }: MessageEvent<WizardInitMessage | WizardSearchMessage>) => {
  if (data.type === 'init') init(data)
  else postMessage({ id: data.id, items: search(data) } satisfies WizardAnswer)
})
