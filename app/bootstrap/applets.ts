import type { Phone, Simulator, SimulatorMethods } from '@/contract/services/applet'
import { RUNTIME_FOLDER, toEngineAddress } from '@/shell/requests/address'

const load = (name: string) =>
  import(/* @vite-ignore */ toEngineAddress(`zuf://${RUNTIME_FOLDER}/applet/${name}.js`))

const methods: (keyof SimulatorMethods)[] = [
  'changeTab',
  'initBadgeList',
  'setTabBarBadge',
  'navigateBack',
  'refresh',
  'stopRefresh',
  'reload',
]

/**
 * `<zuf-applet applet="…">` shows a mini-program in a phone; the attribute is the URI-encoded JSON text of {path}.
 * The element dispatches "log" and "request".
 */
class AppletElement extends HTMLElement {
  #simulator?: Promise<Simulator>
  #phone?: Phone

  static {
    for (const name of methods)
      Object.assign(this.prototype, {
        async [name](this: AppletElement, ...values: unknown[]) {
          Reflect.apply((await this.#simulator)?.[name] ?? (() => {}), undefined, values)
        },
      })
  }

  get applet() {
    return this.getAttribute('applet') ?? ''
  }

  set applet(text: string) {
    this.setAttribute('applet', text)
  }

  get phone() {
    return this.#phone
  }

  set phone(phone: Phone | undefined) {
    this.#phone = phone
    void this.#simulator?.then((simulator) => simulator.setPhone(phone))
  }

  connectedCallback() {
    // An element that is moved waits for its own end.
    const before = this.#simulator?.catch(() => undefined)
    this.#simulator = Promise.all([load('simulator'), before]).then(([{ mountSimulator }]) =>
      mountSimulator(this, this.applet, this.#phone),
    )
  }

  disconnectedCallback() {
    void this.#simulator?.then((simulator) => simulator.unmount())
  }
}

/** Every window can show a mini-program, and loads the code for that when it does. */
export function offerApplets() {
  customElements.define('zuf-applet', AppletElement)
  addEventListener('load', async () => {
    if ('__bridge__' in window) (await load('desklet')).loadDesklet()
  })
}
