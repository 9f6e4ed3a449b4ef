import { homedir } from 'node:os'
import { join } from 'node:path'
import type { WindowOptions } from '@/contract/window'
import { findWindowManager } from './desktop'
import { handOverPass } from './engine/gatePass'
import type { Engine } from './engine/launch'
import { knowsBounds, rememberBounds } from './engine/profile'
import { followTargets, type Target } from './engine/targets'
import { createLifecycle } from './lifecycle'
import { readIcon } from './page/icon'
import { openWindow } from './page/open'
import { followScreens, middleOf } from './page/screens'
import { createWindow, type Window } from './page/window'
import type { ProxyGate } from './proxy'
import { createAnswers } from './requests/own'
import { watchBreaks } from './system/breaks'
import { createClipboard } from './system/clipboard'
import { createCookies } from './system/cookies'
import { receiveDownloads } from './system/downloads'
import { createFileQuestions } from './system/fileQuestions'
import { openExternal, openPath, showItemInFolder } from './system/open'
import type { DialogRequest, Shell, ShellGuest, ShellOptions } from './types'

/** The engine writes its stores when it ends; after this time it has to go. */
const ENDING_TIME = 5_000

/** Builds the shell over an engine that is still starting. */
export async function createShell(
  options: ShellOptions,
  engine: Engine,
  gate: ProxyGate,
): Promise<Shell> {
  const { connection, headless } = engine
  // What is asked on a dead connection would wait for its deadline.
  watchBreaks(() => void gate.closeConnections())
  const findingManager = findWindowManager(engine)
  /** The first window is shown at once: on a slow computer, its frame and name would stand there for a second. */
  const findingFirst = findingManager.then(async (manager) => {
    const first = await manager?.adopt()
    first?.setFrame(false)
    return first
  })
  // At an F7 before the first page can be seen, which takes it from then on, the engine asks whether to browse with a caret.
  void findingManager.then((manager) => manager?.grabKey('F7', () => undefined))

  const windows = new Map<string, Window>()
  const guestHandlers: ((guest: ShellGuest) => void)[] = []
  const fileHandlers: ((frameName: string) => void)[] = []
  let isTrusted = (_: ShellGuest) => false
  let answerDialog: ((request: DialogRequest) => string[]) | undefined
  const openWindows = () => [...windows.values()].filter((window) => !window.isDestroyed())
  const guests = () => openWindows().flatMap((window) => [...window.guests.values()])

  const lifecycle = createLifecycle({
    closeWindows() {
      const closing = openWindows()
      if (!closing.every((window) => window.mayClose())) return false
      for (const window of closing) window.destroy()
      return true
    },
    hasWindows: () => windows.size > 0,
    async endEngine() {
      questions.cancel()
      connection.send('Browser.close').catch(() => undefined)
      const timer = setTimeout(engine.kill, ENDING_TIME)
      await engine.ended
      clearTimeout(timer)
      gate.close()
      manager?.close()
    },
  })

  function windowGone(targetId: string) {
    const window = windows.get(targetId)
    windows.delete(targetId)
    window?.closed()
    if (window && !windows.size) lifecycle.lastWindowClosed()
  }
  connection.onClose(() => {
    for (const targetId of windows.keys()) windowGone(targetId)
    // Without its engine, an application that outlives its windows could never open another one.
    lifecycle.quit()
  })

  const targets = followTargets(connection, {
    isWindow: (targetId) => windows.has(targetId),
    onGone: windowGone,
  })
  const [{ product }, firstTarget] = await Promise.all([
    connection.send('Browser.getVersion'),
    targets.open(targets.start),
  ]).catch((cause: unknown) => {
    engine.kill()
    gate.close()
    const hint = `Is another terminal using ${options.userDataFolder}?`
    throw new Error(`The browser engine did not start. ${hint}`, { cause })
  })
  const [screens, manager] = await Promise.all([
    followScreens(connection, firstTarget.session),
    findingManager,
    handOverPass(firstTarget.session, gate),
  ])

  /** Our own pages save what they like; anything else needs to be trusted, or a click. */
  function maySave(frameId: string) {
    const guest = guests().find((shown) => shown.holds(frameId))
    if (!guest) return openWindows().some((window) => window.holds(frameId))
    return (frameId === guest.id && isTrusted(guest)) || guest.takeGesture()
  }
  /** A frame is no guest before it has shown a page: the file came in place of the first one. */
  async function tellFile(frameId: string) {
    if (guests().some((guest) => guest.holds(frameId))) return
    const name = await openWindows()
      .find((window) => window.holds(frameId))
      ?.nameOf(frameId)
    if (name) fileHandlers.forEach((handler) => handler(name))
  }
  const downloads = options.downloadsFolder ?? join(homedir(), 'Downloads')
  receiveDownloads(connection, {
    folder: downloads,
    maySave,
    onBegin: tellFile,
    onFailure: options.onSaveFailure,
  }).catch(() => undefined)
  /** The window in which the user was last. */
  let front: Window | undefined
  const questions = createFileQuestions(downloads, () => {
    const isThere = front && !front.isDestroyed() && front.isVisible()
    return isThere ? front! : openWindows()[0]!
  })
  const [name = '', version = ''] = product.split('/')

  const answerOwn = createAnswers(options)
  let lastId = 0
  let rememberScreen = async () => {}

  /** Opens nothing when it is too late: the last window closed while this one was still to come. */
  async function open(windowOptions: WindowOptions, isLate: () => boolean) {
    const [first] = windows.values()
    const owner = openWindows().find(({ id }) => id === windowOptions.parent)
    const host = (owner ?? first)?.targetId ?? firstTarget.id
    const { width = 800, height = 600 } = windowOptions
    const place = async () => middleOf(await screens.around(host), { width, height })
    const isVeryFirst = !lastId && !knowsBounds(engine.profile)
    const bounds = isVeryFirst ? middleOf(await screens.main(), { width, height }) : await place()
    const hides = windowOptions.show === false
    let target: Target = firstTarget
    if (lastId) {
      // What nobody sees yet must not slow down what everybody waits for.
      if (hides) await first?.painted()
      if (isLate()) return
      manager?.expect(hides)
      target = await targets.open(() => openWindow(connection, openWindows()[0], bounds))
      if (isLate()) return void connection.send('Target.closeTarget', { targetId: target.id })
    }
    const native = (!lastId && (await findingFirst)) || (await manager?.adopt())
    const window = createWindow(connection, target.session, {
      ...options,
      id: ++lastId,
      targetId: target.id,
      bounds,
      options: windowOptions,
      headless,
      manager,
      native,
      owner: owner?.native,
      screens,
      host,
      answerOwn,
      cancelQuestions: questions.cancel,
      onGuest: (guest) => guestHandlers.forEach((handler) => handler(guest)),
    })
    windows.set(target.id, window)
    window.on('focus', () => (front = window))
    const { icon } = windowOptions
    // A page that goes meanwhile leaves the icon to the next one.
    if (icon && manager)
      window.on('loaded', () => void readIcon(window, icon).then(manager.setIcon, () => undefined))
    await target.session.send('Runtime.runIfWaitingForDebugger')
    if (!hides) void window.show()
    // The first window is on the screen already, empty, and waits there for its page, which is then laid out once.
    else if (target === firstTarget) {
      const loaded = new Promise<void>((resolve) => window.on('loaded', resolve))
      void loaded.then(window.painted).then(() => manager?.releaseKey('F7'))
      window.applyBounds()
      void rememberBounds(engine.profile, bounds)
      rememberScreen = async () => rememberBounds(engine.profile, await place())
      window.on('closing', () => void rememberScreen())
    } else window.hide()
    return window
  }

  /** Whatever makes the engine open a page waits for its turn, so that each one gets its own. */
  let opening: Promise<unknown> = Promise.resolve()
  function inTurn<T>(action: () => Promise<T>) {
    const result = opening.then(action)
    opening = result.catch(() => undefined)
    return result
  }

  const clipboard = createClipboard(connection, openWindows)
  const ask = async (request: DialogRequest) => {
    if (answerDialog) return answerDialog(request)
    return headless ? [] : questions.ask(request)
  }

  return {
    name,
    version,
    headless,
    userDataFolder: options.userDataFolder,
    createWindow(windowOptions = {}) {
      const isFirst = !windows.size
      const isLate = () => lifecycle.isEnding() || (!isFirst && !openWindows().length)
      const window = inTurn(async () => {
        try {
          return await open(windowOptions, isLate)
        } catch (error) {
          if (!isLate()) throw error
        }
      })
      return window.then((opened) => opened ?? new Promise(() => undefined))
    },
    windows: openWindows,
    guests,
    onGuest: (handler) => void guestHandlers.push(handler),
    onFileInFrame: (handler) => void fileHandlers.push(handler),
    trustGuests: (handler) => void (isTrusted = handler),
    on: lifecycle.on,
    quit: lifecycle.quit,
    rememberScreen: () => rememberScreen(),
    setProxy: gate.setUpstream,
    proxyAddress: () => gate.addressWithSecret,
    showOpenDialog: (dialog) => ask({ ...dialog, type: 'open' }),
    showSaveDialog: async (dialog) => (await ask({ ...dialog, type: 'save' }))[0],
    askInWindow: questions.askInWindow,
    answerDialogs: (handler) => void (answerDialog = handler),
    ...createCookies(openWindows),
    writeClipboardText: clipboard.writeText,
    readClipboardText: clipboard.readText,
    writeClipboardImage: clipboard.writeImage,
    openPath,
    openExternal,
    showItemInFolder,
    grabKey: async (accelerator, handler) => manager?.grabKey(accelerator, handler) ?? false,
    releaseKey: (accelerator) => manager?.releaseKey(accelerator),
  }
}
