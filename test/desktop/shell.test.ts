/*
 * Runs a real headless shell against a temporary application folder and a local server for HTTP
 * and WebSocket calls. The tests check windows, pages, system services, guests and the proxy from
 * two sides: through the shell's own methods and through scripts evaluated in its pages. One shell
 * and its first window serve every group but the last, which starts a shell of its own. State
 * therefore carries over from test to test, such as window numbers, exposed functions, the list of
 * guests and the dialog handler, so the tests have to run in the order in which they are written.
 */
import { once } from 'node:events'
import { mkdirSync, mkdtempSync, readdirSync, rmSync, writeFileSync } from 'node:fs'
import { createServer, type Server } from 'node:http'
import { connect, type AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { Server as ProxyServer } from 'proxy-chain'
import { afterAll, beforeAll, describe, expect, it, onTestFinished, vi } from 'vitest'
import { WebSocketServer } from 'ws'
import { startShell } from '@/shell/index'
import type { Window } from '@/shell/page/window'
import type { Shell, ShellGuest, ShellWindow } from '@/shell/types'

const folder = mkdtempSync(join(tmpdir(), 'shell-'))
const application = join(folder, 'app')
mkdirSync(join(application, 'dist'), { recursive: true })
writeFileSync(join(application, 'dist/index.html'), '<title>Board</title><p>ready</p>')
// Lies beside the application folder, two levels above dist, so that a request for it that ends in
// 404 was refused by the shell and did not just miss a file.
writeFileSync(join(folder, 'secret.html'), 'secret')

/** A server of someone else's: it knows nothing of cross-origin requests and refuses to be framed. */
const server: Server = createServer((request, response) => {
  // The engine asks with OPTIONS before a cross-origin PUT or a header such as X-Token. Refusing
  // that here means that such a call succeeds only if the shell lets it through.
  if (request.method === 'OPTIONS') return response.writeHead(405).end()
  response.setHeader('Content-Type', 'text/html')
  response.setHeader('X-Frame-Options', 'DENY')
  response.setHeader('Content-Security-Policy', "frame-ancestors 'none'; object-src 'none'")
  // A status without a standard meaning, to see that it reaches the page unchanged.
  if (request.url === '/unusual') response.statusCode = 599
  // The method and the token come back in the body, so a PUT with the token abc can be read as
  // "PUT abc".
  response.end(`<title>Foreign</title>${request.method} ${request.headers['x-token'] ?? ''}`)
})
/**
 * Shares the port of the HTTP server, so one origin serves both fetch and WebSocket.
 */
const sockets = new WebSocketServer({ server })
sockets.on('connection', (socket) =>
  socket.on('message', (text) => socket.send(`echo ${text.toString()}`)),
)

/** Starts a worker that starts another one, and answers what that one says. */
const innerWorker = `new Promise((resolve) => {
  const start = (code) => new Worker(URL.createObjectURL(new Blob([code])))
  const outer = 'start = ' + start + '; start("postMessage(\\'runs\\')").onmessage = ({ data }) => postMessage(data)'
  start(outer).onmessage = ({ data }) => resolve(data)
})`

let shell: Shell
let first: ShellWindow
let origin: string
/**
 * Filled by the listener in beforeAll for the whole run. The guest test takes the first entry and
 * expects exactly one message, so a test that adds a frame before it would break it.
 */
const guests: ShellGuest[] = []
const guestMessages: string[] = []

beforeAll(async () => {
  // Port 0 lets the system pick a free port, which can be read only once the server listens.
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  origin = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
  // The switches put two screens side by side: the first covers x from 0 to 1599, the second from
  // 1600 to 2879 with a height of 1024. The positions expected in the window tests are worked out
  // from these numbers.
  shell = await startShell({
    applicationFolder: application,
    userDataFolder: join(folder, 'data'),
    switches: ['--headless', '--screen-info={1600x900}{1600,0 1280x1024}'],
    downloadsFolder: join(folder, 'saved'),
    timeZone: 'Asia/Shanghai',
    windowScript: 'globalThis.fromShell = "window"',
    guestScript: 'globalThis.fromShell = "guest"; tell(`${typeof report} ${document.title}`)',
    // Puts the path, the body and the window's number into the answer, so a test can see that all
    // three arrive.
    answerSync: (path, body, window) => ({ status: 200, body: `${path} ${body} ${window.id}` }),
  })
  // Registered before there is a window, so that no guest can appear unnoticed.
  shell.onGuest((guest) => {
    guests.push(guest)
    void guest.expose('tell', (text, from) => guestMessages.push(`${from} ${text}`))
  })
  first = await shell.createWindow({ width: 700, height: 500, show: false, title: 'First' })
  await first.load('zuf://dist/index#/main')
  await vi.waitFor(async () => expect(await first.evaluate('document.title')).toBe('Board'))
})

afterAll(async () => {
  // The listener has to be there before quit is called, or the event could pass unheard. The
  // folder is removed last because the shell keeps its user data in it until it has ended.
  const ended = new Promise<void>((resolve) => shell.on('quit', resolve))
  shell.quit()
  await ended
  server.close()
  rmSync(folder, { recursive: true, force: true })
})

describe('windows', () => {
  it('are numbered in order and show themselves only when told to', async () => {
    // Both are asked for at once, and the numbers still follow the order of the calls. The first
    // window took 1 in beforeAll, so a test that opened a window before this one would shift them.
    const [second, third] = await Promise.all([
      shell.createWindow({ show: false }),
      shell.createWindow({ width: 640, height: 400 }),
    ])
    expect([first.id, second.id, third.id]).toEqual([1, 2, 3])
    expect([first, second, third].map((window) => window.isVisible())).toEqual([false, false, true])
    expect(await third.evaluate('[outerWidth, outerHeight]')).toEqual([640, 400])

    await second.load('zuf://dist/index')
    void second.show()
    await vi.waitFor(async () =>
      expect(await second.evaluate('document.visibilityState')).toBe('visible'),
    )
    second.setBounds({ x: 30, y: 40, width: 500, height: 300 })
    await vi.waitFor(async () =>
      expect(await second.evaluate('[screenX, screenY, outerWidth]')).toEqual([30, 40, 500]),
    )
    // Nothing is awaited between destroying and looking: the list must be right as soon as destroy
    // returns.
    third.destroy()
    second.destroy()
    expect(shell.windows()).toEqual([first])
  })

  it('come up on the screen of their owner, later where the user left them while that can be seen', async () => {
    const owner = await shell.createWindow()
    const size = { width: 600, height: 400 }
    const other = await shell.createWindow({ ...size, parent: owner.id, show: false })
    // A move takes effect in the page a little later, so the position is asked for until it fits.
    const standsAt = (window: ShellWindow, x: number, y: number) =>
      vi.waitFor(async () => expect(await window.evaluate('[screenX, screenY]')).toEqual([x, y]))
    // Moves the window as a user would, then hides and shows it again. The move must have arrived
    // before hiding, or the window could be hidden while it still stands at its old place.
    async function leaveAt(x: number, y: number) {
      other.setBounds({ x, y })
      await standsAt(other, x, y)
      other.hide()
      await other.show()
    }
    // Puts the owner on the second screen. The child is then expected in the middle of that
    // screen: 1600 + (1280 - 600) / 2 = 1940 and (1024 - 400) / 2 = 312.
    owner.setBounds({ x: 1700, y: 100 })
    await standsAt(owner, 1700, 100)
    await other.show()
    await standsAt(other, 1940, 312)
    await leaveAt(300, 200)
    await standsAt(other, 300, 200)
    // From 2700 a width of 600 reaches to 3300, far past the right edge at 2880. Such a place is
    // not kept, and the window returns to the middle.
    await leaveAt(2700, 200)
    await standsAt(other, 1940, 312)
    other.destroy()

    // The owner itself also hangs over the edge here. After maximizing and restoring it stands in
    // the middle: 1840 and 212 are what a window of 800 by 600 gives on this screen.
    owner.setBounds({ x: 2700, y: 100 })
    await standsAt(owner, 2700, 100)
    owner.maximize()
    await vi.waitFor(async () => expect(await owner.evaluate('outerWidth')).toBe(1280))
    await owner.unmaximize()
    await standsAt(owner, 1840, 212)
    owner.destroy()
  })

  it('stay open when the application refuses, also when the page closes itself', async () => {
    const window = await shell.createWindow()
    // One that still refused would keep the shell from its end.
    onTestFinished(() => window.destroy())
    await window.load('zuf://dist/index')
    const closed = vi.fn()
    window.on('closed', closed)
    // Read anew at each question, so changing it further down turns the refusal into consent.
    let answer = false
    const ask = vi.fn(() => answer)
    window.onClose(ask)
    await vi.waitFor(async () => expect(await window.evaluate('document.title')).toBe('Board'))

    window.close()
    // close() asks at once, before it returns, so no waiting is needed here.
    expect(ask).toHaveBeenCalledTimes(1)
    // Going to another page of its own is no closing.
    const loaded = new Promise<void>((resolve) => window.on('loaded', resolve))
    // The timer lets the evaluation finish first. A reload from within it would take away the page
    // that still has to answer.
    await window.evaluate('void setTimeout(() => location.reload())')
    await loaded
    expect(ask).toHaveBeenCalledTimes(1)
    expect(closed).not.toHaveBeenCalled()

    // The engine asks nobody who has done nothing yet, and counts a shown page as used a moment later.
    await vi.waitFor(() => window.evaluate('navigator.userActivation.hasBeenActive || missing'))

    // The system's button asks right afterwards, however soon it comes.
    const { page } = window as Window
    // Sends the closing through the engine and not through close(), so the question arrives later
    // and has to be waited for.
    await page.session.send('Page.close')
    await vi.waitFor(() => expect(ask).toHaveBeenCalledTimes(2))
    expect(closed).not.toHaveBeenCalled()

    answer = true
    window.close()
    await vi.waitFor(() => expect(closed).toHaveBeenCalledTimes(1))
  })
})

describe('application pages', () => {
  it('come from the application folder and from nowhere else', async () => {
    // The shell reports the address as it was given, hash included, although the page itself runs
    // under the host dist.zuf.localhost.
    expect(first.url()).toBe('zuf://dist/index#/main')
    expect(await first.evaluate('fromShell')).toBe('window')
    const read = (path: string) =>
      first.evaluate(`fetch(${JSON.stringify(path)}).then((answer) => answer.status)`)
    expect(await read('/index')).toBe(200)
    // The slashes are encoded because fetch would otherwise resolve the dots itself and the shell
    // would never see them.
    expect(await read('/..%2f..%2fsecret.html')).toBe(404)
  })

  it('cannot be led to another site', async () => {
    await first.evaluate(`void (location.href = ${JSON.stringify(origin)})`)
    // That nothing happens cannot be waited for, so the navigation gets a fixed time in which it
    // could have happened.
    await new Promise((resolve) => setTimeout(resolve, 300))
    expect(await first.evaluate('location.host + document.title')).toBe('dist.zuf.localhostBoard')
  })

  it('leave the engine no file that is dropped on them, except on a field for files', async () => {
    // dispatchEvent returns false when a listener has prevented the default, so true in the result
    // means that the drop was refused. The body is expected to refuse and the file field to
    // accept.
    const refused = await first.evaluate(`(() => {
      const dataTransfer = new DataTransfer()
      dataTransfer.items.add(new File(['text'], 'list.txt'))
      const field = Object.assign(document.createElement('input'), { type: 'file' })
      document.body.append(field)
      return [document.body, field].map((element) => {
        const drop = new DragEvent('drop', { dataTransfer, bubbles: true, cancelable: true })
        return !element.dispatchEvent(drop)
      })
    })()`)
    expect(refused).toEqual([true, false])
  })

  it('are the only ones that the window hears', async () => {
    const window = await shell.createWindow()
    const heard: string[] = []
    await window.expose('say', (text) => heard.push(text))
    await window.load(origin)
    // While the title is still empty, the undeclared name missing throws and the wait tries again.
    // So say runs only once there is a title, and heard gets a single entry.
    await vi.waitFor(() => window.evaluate('say(document.title || missing)'))
    // The application's pages may show in any window, but this one belongs to a server.
    await window.evaluate(`void (location.href = 'http://dist.zuf.localhost/index')`)
    await vi.waitFor(async () => expect(await window.evaluate('document.title')).toBe('Board'))
    // The call itself must not fail, but its text must not arrive: heard still holds nothing but
    // the title from the server's page.
    await window.evaluate('say(document.title)')
    expect(heard).toEqual(['Foreign'])
    window.destroy()
  })

  it('exchange messages both ways, in order', async () => {
    const received: string[] = []
    // Stays exposed in the first window for the rest of the run. The guest script later reports
    // typeof report to show that a guest does not get it.
    await first.expose('report', (text) => received.push(text))
    await first.evaluate('globalThis.answer = (n, text) => report(n + text)')
    const count = 2_000
    // The calls are not awaited, so all 2,000 are under way together and the comparison below
    // would show a lost, doubled or swapped one. Number and text are joined in the page, giving "0
    // 行情" for the first.
    for (let index = 0; index < count; index++) first.call('answer', index, ' 行情')
    await vi.waitFor(() => expect(received).toHaveLength(count))
    expect(received).toEqual(Array.from({ length: count }, (_, index) => `${index} 行情`))
  })

  it('take the zone that they are given for the local time', async () => {
    // Moment 0 is midnight UTC, which is eight in the morning in the zone passed to startShell.
    expect(await first.evaluate('new Date(0).getHours()')).toBe(8)
  })

  it('get an answer while their script waits', async () => {
    // The third argument false makes the request synchronous, so the page can run nothing else
    // until answerSync has replied. The prefix /__zuf/ is gone from the path that it gets:
    // "start", the body and window 1 give the expected text.
    const request = `(() => {
      const request = new XMLHttpRequest()
      request.open('POST', '/__zuf/start', false)
      request.send('正文')
      return request.responseText
    })()`
    expect(await first.evaluate(request)).toBe('start 正文 1')
  })

  it('may call any server, with headers of their own', async () => {
    const request = `fetch(${JSON.stringify(origin)}, { method: 'PUT', headers: { 'X-Token': 'abc' } })
      .then((answer) => answer.text())`
    expect(await first.evaluate(request)).toContain('PUT abc')
    const unusual = `fetch(${JSON.stringify(`${origin}/unusual`)}).then(({ status }) => status)`
    expect(await first.evaluate(unusual)).toBe(599)
  })
})

describe('the system', () => {
  it('keeps texts and pictures in the clipboard', async () => {
    await shell.writeClipboardText('平安银行 "000001"')
    expect(await shell.readClipboardText()).toBe('平安银行 "000001"')
    // Replaces the text written before, so the list of types below must hold the picture alone.
    await shell.writeClipboardImage(await first.capture('png'))
    const types = await first.evaluate(
      'navigator.clipboard.read().then(([item]) => item.types.join())',
      { userGesture: true },
    )
    expect(types).toBe('image/png')
  })

  it('shares the cookies of the pages, and keeps new ones as they ask to be kept', async () => {
    // Three cases in one: a value that contains "=" itself, a cookie for one path, and one whose
    // Max-Age of 0 outweighs an Expires far in the future, so that it is not kept.
    await shell.writeCookies(`${origin}/login`, [
      'session=a=b; Path=/; HttpOnly',
      'report=1; Path=/report',
      'old=1; Path=/; Max-Age=0; Expires=Fri, 01 Jan 2100 00:00:00 GMT',
    ])
    expect(await shell.readCookies(`${origin}/board`)).toBe('session=a=b')
    // The cookie with the longer path comes first, and HttpOnly does not hide the session from the
    // shell.
    expect(await shell.readCookies(`${origin}/report/1`)).toBe('report=1; session=a=b')
    expect(await shell.readCookies('http://example.com/')).toBe('')
  })

  it('saves files of pages without replacing others', async () => {
    // The braces keep link local to the block. Without them the second evaluation of the same text
    // would fail because the constant already exists.
    const save = `{
      const link = document.createElement('a')
      link.download = '行情.txt'
      link.href = URL.createObjectURL(new Blob(['text']))
      link.click()
    }`
    await first.evaluate(save)
    // The first file must be complete before the second click, since its name has to be taken for
    // the number to be added.
    await vi.waitFor(() => expect(readdirSync(join(folder, 'saved'))).toEqual(['行情.txt']))
    await first.evaluate(save)
    await vi.waitFor(() =>
      expect(readdirSync(join(folder, 'saved')).sort()).toEqual(['行情 (1).txt', '行情.txt']),
    )
  })

  it('zooms each window by itself', async () => {
    const other = await shell.createWindow({ width: 640, height: 400 })
    await other.load('zuf://dist/index')
    const size = '[innerWidth, devicePixelRatio]'
    await vi.waitFor(async () => expect(await other.evaluate(size)).toEqual([640, 1]))
    // Both windows show the same host, so a zoom kept by host would change this one too. Its size
    // is noted here and compared once the other is zoomed.
    const before = await first.evaluate(size)

    await other.setZoomFactor(1.25)
    // The page gets fewer of its own pixels as the zoom grows: 640 / 1.25 = 512. After widening
    // the window to 800 it is 800 / 1.25 = 640, which shows that the factor outlasts a change of
    // size.
    await vi.waitFor(async () => expect(await other.evaluate(size)).toEqual([512, 1.25]))
    other.setBounds({ width: 800 })
    await vi.waitFor(async () => expect(await other.evaluate(size)).toEqual([640, 1.25]))
    expect(await first.evaluate(size)).toEqual(before)
    await other.setZoomFactor(1)
    await vi.waitFor(async () => expect(await other.evaluate(size)).toEqual([800, 1]))
    other.destroy()
  })

  it('asks for files only where somebody can answer', async () => {
    // Has to come before answerDialogs: without a handler the answer is an empty list at once, and
    // the handler set below stays for the rest of the run.
    expect(await shell.showOpenDialog({})).toEqual([])
    shell.answerDialogs(({ type, defaultPath }) => [`${type} ${defaultPath}`])
    expect(await shell.showSaveDialog({ defaultPath: 'a.xlsx' })).toBe('save a.xlsx')
  })
})

describe('guests', () => {
  it('show in a named frame with the guest script and nothing of the application', async () => {
    // The server forbids framing in two headers, so the frame fills only if the shell sets that
    // aside.
    await first.evaluate(`{
      const frame = document.createElement('iframe')
      frame.name = 'tab-7'
      frame.src = ${JSON.stringify(origin)}
      document.body.append(frame)
    }`)
    await vi.waitFor(() => expect(guestMessages).toHaveLength(1))
    const [guest] = guests
    // The text ends in a blank because the guest script runs before the title has been read: the
    // origin, then "undefined" for report, then an empty title.
    expect(guestMessages).toEqual([`${origin} undefined `])
    expect(guest?.frameName).toBe('tab-7')
    expect(guest?.window).toBe(first)
    await vi.waitFor(async () =>
      expect(await guest?.evaluate('document.title + fromShell')).toBe('Foreignguest'),
    )
    // The application's own files are not for guests.
    const read = `fetch('http://dist.zuf.localhost/index').then(() => 'read', () => 'refused')`
    expect(await guest?.evaluate(read)).toBe('refused')

    // Nothing but the shell is attached here: whatever the engine holds back, only the shell lets run.
    for (const page of [first, guest!]) expect(await page.evaluate(innerWorker)).toBe('runs')

    const closed = new Promise<void>((resolve) => guest?.on('closed', resolve))
    await first.evaluate(`document.querySelector('iframe').remove()`)
    await closed
    expect(shell.guests()).toEqual([])
  })
})

describe('proxy', () => {
  it('changes while the application runs, for requests and sockets', async () => {
    // Only this proxy knows the host, and it lets in whoever has the password.
    const proxy = new ProxyServer({
      port: 0,
      // Plain requests get a fixed answer from the proxy itself, while tunnels end at the local
      // server. So a socket to a host that exists nowhere is still answered with an echo.
      prepareRequestFunction: ({ isHttp, username, password }) => ({
        requestAuthentication: username !== 'user' || password !== 'p@ss:1',
        ...(isHttp
          ? { customResponseFunction: () => ({ statusCode: 200, body: 'by proxy' }) }
          : { customConnectServer: server }),
      }),
    })
    await proxy.listen()
    // Tries a fetch and a socket at the same time. Failures become the text "failed", so one that
    // fails does not hide the result of the other.
    const ask = (host: string) =>
      first.evaluate(`Promise.all([
        fetch('http://${host}/').then((answer) => answer.text(), () => 'failed'),
        new Promise((resolve) => {
          const socket = new WebSocket('ws://${host}/')
          socket.onopen = () => socket.send('hi')
          socket.onmessage = ({ data }) => resolve(data)
          socket.onerror = () => resolve('failed')
        }),
      ])`)

    // The user name and password are passed apart from the address, so signs such as "@" and ":"
    // in the password must reach the proxy unharmed.
    const settings = { server: `http://127.0.0.1:${proxy.port}`, username: 'user' }
    await shell.setProxy({ ...settings, password: 'p@ss:1' })
    expect(await ask('quotes.test')).toEqual(['by proxy', 'echo hi'])
    // Servers on this machine are never asked for elsewhere.
    const local = new URL(origin).host
    expect(await ask(local)).toEqual([expect.stringContaining('GET'), 'echo hi'])

    // Whoever else finds the port gets nothing.
    const { port } = new URL(shell.proxyAddress())
    // Plain requests and tunnels are each tried without a password and with a wrong one, so four
    // connections must all be answered with 407.
    for (const line of ['GET http://quotes.test/', 'CONNECT quotes.test:80'])
      for (const guess of ['', `Proxy-Authorization: Basic ${btoa('shell:guess')}\r\n`]) {
        const socket = connect(Number(port), '127.0.0.1')
        // Written by hand to control each header. The guess brings its own line end, so the blank
        // line that closes the request is right with and without it.
        socket.write(`${line} HTTP/1.1\r\nHost: quotes.test\r\n${guess}\r\n`)
        expect(String(await once(socket, 'data'))).toMatch(/^HTTP\/1.1 407/)
        socket.destroy()
      }

    await shell.setProxy({})
    // The page was not reloaded, so the change applies to one that is already open. How the fetch
    // ends is left open as long as the proxy's text is not in it.
    expect(await ask('quotes.test')).toEqual([expect.not.stringContaining('by proxy'), 'failed'])
    await proxy.close(true)
  })
})

describe('the end', () => {
  it('comes with the last window, also while others are still to open', async () => {
    const events: string[] = []
    // Needs a user data folder of its own because the shell of the other tests is still running.
    const other = await startShell({
      applicationFolder: application,
      userDataFolder: join(folder, 'other'),
      switches: ['--headless'],
      windowScript: '',
      guestScript: '',
    })
    const ended = new Promise<void>((resolve) => other.on('quit', resolve))
    for (const event of ['window-all-closed', 'before-quit', 'will-quit', 'quit'] as const)
      other.on(event, () => events.push(event))
    other.on('window-all-closed', () => other.quit())
    const only = await other.createWindow()
    await only.load('zuf://dist/index')
    const opened = vi.fn()
    // Not awaited on purpose: this window is still opening when the last open one closes. It must
    // not delay the end, and its promise must not be fulfilled.
    void other.createWindow({ show: false }).then(opened)
    only.close()
    await ended
    expect(events).toEqual(['window-all-closed', 'before-quit', 'will-quit', 'quit'])
    expect(opened).not.toHaveBeenCalled()
  })
})
