/*
 * Builds a page of buttons that post sample messages to the surrounding window, with a rising
 * number to tell the requests apart. The table is turned into JSON twice, once as data and once as
 * a string literal for the script, which parses it and completes paths under /web/ with its own
 * origin. Replies count only if they come from the parent and the page is really framed. The
 * newest goes on top, cut to 400 characters, with runs of 32 or more token characters shortened to
 * their first four.
 */
import { page } from './frame'

/**
 * Without params the key disappears when the message is turned into JSON.
 */
const request = (requestType: string, params?: object) => ({
  type: 'REQUEST_DATA',
  requestType,
  params,
})

/** Each button's caption and message, by its name. */
const messages: Record<string, [caption: string, message: object]> = {
  TOKEN: ['访问令牌', request('TOKEN')],
  USER_INFO: ['用户信息', request('USER_INFO')],
  SIGNATURE: ['签名', request('SIGNATURE', { timestamp: 1_700_000_000_000 })],
  GETCONTAINERTYPE: ['容器类型', request('GETCONTAINERTYPE')],
  ZUFFUNC: [
    '调用终端：回到首页',
    request('ZUFFUNC', { funcPath: 'api.platform.switchTabById', funcParams: [] }),
  ],
  loginJson: ['登录记录', { channel: 'loginJson' }],
  queryChosenMenu: ['常用菜单', { channel: 'queryChosenMenu' }],
  getAllTabsMeta: ['标签列表', { channel: 'getAllTabsMeta' }],
  newTab: ['新标签页', { channel: 'newTab', target: '/web/page/10606', params: '新手指引' }],
  excuteFunctionByCode: [
    '按代码打开功能',
    { channel: 'excuteFunctionByCode', params: { topic: 'newtab', options: '/web/page/2011' } },
  ],
}

/**
 * The name is the key under which the click finds its message again, so it must match the table.
 */
const buttons = Object.entries(messages).map(
  ([name, [caption]]) => `<button name="${name}">${caption}</button>`,
)

/** Asks all that a page in a frame may ask of the terminal in a browser, and lists what comes back. */
export const frameRequests = page(
  '框架通信示例',
  `<h1>框架通信示例</h1>
   <p><small>在浏览器版终端的标签页中打开本页，点击按钮向终端发送消息。</small></p>
   <div class="row" style="flex-wrap: wrap">${buttons.join('')}</div>
   <h2>终端的回复</h2>
   <ol id="replies" reversed style="word-break: break-all"></ol>
   <script>
     const whole = (key, value) => /^\\/web\\//.test(value) && typeof value === 'string' ? location.origin + value : value
     const messages = JSON.parse(${JSON.stringify(JSON.stringify(messages))}, whole)
     let count = 0
     for (const button of document.querySelectorAll('button'))
       button.onclick = () => parent.postMessage({ ...messages[button.name][1], requestId: ++count, uuid: count }, '*')
     addEventListener('message', ({ source, data }) => {
       if (source !== parent || source === window) return
       // Tokens are not for onlookers.
       const textContent = JSON.stringify(data).replace(/([\\w-]{4})[\\w-]{28,}/g, '$1…').slice(0, 400)
       replies.prepend(Object.assign(document.createElement('li'), { textContent, reply: data }))
     })
   </script>`,
)
