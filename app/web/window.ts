// Runs in the page that is served to a browser, before its own code. Both ends of the bridge live here, so that
// the page gets copies, late answers and callbacks exactly as it does on the desktop.
import { installZuf } from '../bootstrap/install'
import '../plugins/user/start'
import { findPageCall } from '../runtime/bridge/calls'
import { connectPage, type CallTable } from '../runtime/bridge/pages'
import { HELLO, RECEIVER } from '../runtime/bridge/protocol'
import { describeServices, findCall } from '../runtime/core'
import { mainWindowId } from '../runtime/windows/state'
import { importExcel } from './files'
import { followFrames } from './frames'
import { attachServices } from './services'

// A page in a tab may lead to the site's root. A second terminal there would sign in, and so sign this one out.
if (frameElement?.closest('zuf-webview')) stop()

const globals = window as unknown as Record<string, (text: string) => void>

const calls: CallTable = (page, target) => findPageCall(page, target) ?? findCall(target)

attachServices()
// Not a task of its own: what a page writes while it is being left must still arrive.
const deliver = (text: string) => queueMicrotask(() => globals[RECEIVER]!(text))
const { endpoint } = connectPage(deliver, mainWindowId, calls)

const zuf = installZuf(mainWindowId, describeServices(), (text) => {
  if (text !== HELLO) queueMicrotask(() => endpoint.receive(text))
})
// An event cannot cross the bridge.
zuf.api.excel.importExcel = importExcel
followFrames(zuf)
