/*
 * Builds the chat page and the route behind it, which share one path. The page's script shows a
 * message at once and posts it; the route stores it as a record of the signed-in user. The same
 * route called without a message answers what is kept, which the script puts above whatever was
 * said in the meantime.
 */
import { accessTokenOf, type Guards } from '../account/guards'
import type { Sessions } from '../account/sessions'
import { text } from '../http/call'
import type { Route } from '../http/routes'
import type { RecordStore } from '../records/store'
import { page } from './frame'
import { userCalls } from './userCalls'

/**
 * The number under which the record store keeps these messages, apart from the user's other
 * records.
 */
const MESSAGES = '271003'
/** Screenshots are large. */
const MOST_KEPT = 100
const path = '/web/page/2003/messages'

const style = `<style>
  body { padding: 0 } main { display: flex; flex-direction: column; height: 100vh; max-width: none }
  h1 { margin: 0; padding: 10px 20px; border-bottom: 1px solid var(--line); font-size: 15px }
  ol { flex: 1; margin: 0; padding: 12px 20px; overflow-y: auto; list-style: none }
  li { width: fit-content; max-width: 70%; margin: 0 0 10px auto; padding: 8px 12px; border-radius: 6px;
       background: #eef3ff; white-space: pre-wrap; overflow-wrap: anywhere }
  li img { display: block; max-width: 100%; max-height: 240px }
  li button { margin-left: 10px; padding: 0; border: 0; background: none; color: var(--accent) }
  form { padding: 10px 20px; border-top: 1px solid var(--line) }
  form .row { margin-top: 8px } #send { margin-left: auto } #screenshots { display: contents }
</style>`

/**
 * Requests hang on one promise, kept: the loading comes first and each post waits for the one
 * before, so messages are stored in the order they were said. A failed post marks its own line and
 * leaves the chain usable for the next. The load listener captures, because load events of images
 * do not bubble. An action that is not in the table is skipped before its data is parsed, so data
 * that is no JSON does no harm there. Enter sends, but not with Shift or while an input method is
 * still composing.
 */
const script = `<script>
  const { im } = zuf.api
  const list = document.querySelector('ol')
  const { text, hide } = document.forms[0]
  const make = (tag, members) => Object.assign(document.createElement(tag), members)

  /** What each kind of message shows, and what its button does. */
  const kinds = {
    text: (said) => [said, '复制', () => im.copy('text', said)],
    share: (share) => [share.title, '打开', () => im.openShare(JSON.stringify(share))],
    picture: (data) => [
      make('img', { src: 'data:image/png;base64,' + data, alt: '截图' }), '复制', () => im.copy('image', data)],
  }
  function lineOf({ kind, content }) {
    const [shown, textContent, onclick] = kinds[kind](content)
    const line = make('li')
    line.append(shown, make('button', { textContent, onclick }))
    return line
  }

  // A picture gets its height later than its line.
  list.addEventListener('load', () => list.lastElementChild.scrollIntoView(), true)

  /** One request after the other: what comes first is what was said before. */
  let kept = askAsUser('${path}', {}).then((messages) => {
    list.prepend(...messages.map(lineOf))
    list.lastElementChild?.scrollIntoView()
  }, console.error)

  function post(kind, content) {
    const message = { kind, content }
    const line = lineOf(message)
    list.append(line)
    line.scrollIntoView()
    if (!document.hasFocus()) im.pushMessageStatus(true)
    kept = kept
      .then(() => askAsUser('${path}', { message }))
      .catch(() => line.append(make('small', { textContent: ' 未能保存' })))
  }

  const actions = {
    share: (share) => post('share', share),
    notify: ({ result, data }) => result === 'success' && post('picture', data),
  }
  window.nativeActions = (action, data) => actions[action]?.(JSON.parse(data))

  for (const type of ['focus', 'pointerdown']) addEventListener(type, () => im.pushMessageStatus(false))
  addEventListener('focus', () => text.focus())
  if (document.hasFocus()) text.focus()
  document.getElementById('capture').onclick = () => im.openScreenshoter(hide.checked)
  // In a browser, where the page has the terminal's own calls, no picture of the window can be taken.
  try { if (parent.zuf === zuf) document.getElementById('screenshots').remove() } catch {}
  document.forms[0].onsubmit = (event) => {
    event.preventDefault()
    const said = text.value.trim()
    if (said) post('text', said)
    text.value = ''
  }
  text.onkeydown = (event) => {
    if (event.key !== 'Enter' || event.shiftKey || event.isComposing) return
    event.preventDefault()
    text.form.requestSubmit()
  }
</script>`

/** A conversation with oneself: it takes texts, shared tabs and screenshots. */
export const chat = page(
  '即时通讯',
  `${style}<h1>我的助手 <small>分享的内容会出现在这里</small></h1><ol></ol>
   <form><textarea name="text" rows="3" placeholder="输入消息，按 Enter 发送"></textarea>
     <div class="row"><span id="screenshots"><button type="button" id="capture">截图</button>
         <label><input type="checkbox" name="hide" checked> 截图时隐藏本窗口</label></span>
       <button id="send" class="primary">发送</button></div></form>${userCalls}${script}`,
)

/** Keeps a message for the signed-in user, or answers the latest ones. */
export function chatRoute(records: RecordStore, guards: Guards, sessions: Sessions): Route {
  return {
    path,
    guard: guards.bearer,
    answer(call) {
      // The exclamation mark relies on the bearer guard having turned away calls without a
      // session.
      const { userId } = sessions.find(accessTokenOf(call))!
      const value = text(call.params, 'message')
      // The text is stored as it came and parsed only when it is read, so it has to be the JSON of
      // a message with kind and content.
      if (value) records.add(userId, MESSAGES, { value })
      const messages = records.list(userId, MESSAGES)
      // Takes the list to run from oldest to newest: of 103 messages the first 3 go, and with 100
      // or fewer the slice is empty.
      for (const { id } of messages.slice(0, -MOST_KEPT)) records.remove(userId, MESSAGES, id)
      // A post gets an empty list back, since the page already shows its line; only a call without
      // a message is sent the whole conversation.
      return { code: 200, data: value ? [] : messages.map((one): unknown => JSON.parse(one.value)) }
    },
  }
}
