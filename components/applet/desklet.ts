import { closeWhenAsked } from '@/app_shell/utils/closeWhenAsked'
import { zuf } from '@/app_shell/zuf'
import { scriptIn } from './pageScript'

const print = console.log

function decoded(value: unknown): unknown {
  try {
    return typeof value === 'string' ? JSON.parse(value) : value
  } catch {
    return value
  }
}

/** Runs the mini-program that the page's address names, with the window itself as its only view. */
export function loadDesklet() {
  const address = new URLSearchParams(location.search).get('path') ?? ''
  // A route that is opened later carries its parameters.
  const path = address.slice('file://'.length).replace(/\?.*/s, '')
  const host = zuf.api.applet.init({
    path,
    recorder: ({ type, data }) => (type === 'log' ? print : console[type])(...data),
    openPage({ window: { navigationBarTitleText } }, ready) {
      document.title ||= navigationBarTitleText ?? ''
      ready((script) => void window.eval(script))
    },
  })

  console.log = (...values: unknown[]) => {
    print(...values.map(decoded))
    for (const value of values) {
      const script = typeof value === 'string' && scriptIn(value)
      if (script) void host.then(({ execute }) => execute(script))
    }
  }
  closeWhenAsked()
}
