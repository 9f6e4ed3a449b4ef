// A button for every native service. The kit gives `Page`, `h` and `mini`; `zuf` is the application's.

/** Calls a service and shows each of its answers. */
const invoke = (name, params) => (page) =>
  mini.call(name, params, ({ info, data }) => page.show(info.error_code ? '失败' : name, data))

/** A page of buttons below the last answer. */
const buttonPage = (buttons, more) => ({
  data: { answer: '点击按钮，这里显示返回结果。' },
  // Every answer ends up here: render reads the text from data, so each one replaces the last.
  show(name, data) {
    console.log(name, data)
    this.setData({ answer: `${name} ${JSON.stringify(data)}` })
  },
  // The value of a button is its caption, which is also its key in buttons. The function found
  // there gets the page, so that it can show its answer; this is why press must be a method with
  // its own this.
  press(caption) {
    return buttons[caption](this)
  },
  render: ({ answer }) =>
    h(
      'div',
      {},
      h('p', { class: 'answer' }, answer),
      h(
        'div',
        { class: 'buttons' },
        Object.keys(buttons).map((caption) =>
          h('button', { tap: 'press', value: caption }, caption),
        ),
      ),
    ),
  ...more,
})

// Each entry is a function of the page, and invoke builds most of them in advance with fixed
// params.
Page(
  'pages/screen',
  buttonPage(
    {
      // The part after the question mark reaches the detail page as the query of its onLoad.
      打开详情页: () => mini.navigateTo('pages/detail?id=7'),
      切换到数据页: invoke('miniapp.switchTab', { url: 'pages/device' }),
      修改标题: invoke('miniapp.setNavigationBarTitle', { title: '新的标题' }),
      修改导航栏颜色: invoke('miniapp.setNavigationBarColor', {
        frontColor: '#000000',
        backgroundColor: '#ffd666',
      }),
      修改标签栏样式: invoke('miniapp.setTabBarStyle', {
        backgroundColor: '#fffbe6',
        color: '#646a73',
        selectedColor: '#027aff',
      }),
      修改标签文字: invoke('miniapp.setTabBarItem', { index: 1, text: '网络' }),
      显示角标: invoke('miniapp.setTabBarBadge', { index: 1, type: 1, value: '3' }),
      显示红点: invoke('miniapp.setTabBarBadge', { index: 0, type: 0, value: '1' }),
      隐藏标签栏: invoke('miniapp.showTabBar', { show: false }),
      显示标签栏: invoke('miniapp.showTabBar', { show: true }),
      显示提示: invoke('miniapp.showToast', { title: '已完成', icon: 'success' }),
      隐藏提示: invoke('miniapp.hideToast'),
      开始下拉刷新: invoke('miniapp.startPullDownRefresh'),
      停止下拉刷新: invoke('miniapp.stopPullDownRefresh'),
      对话框: invoke('miniapp.showModal', {
        title: '提示',
        content: '是否继续？',
        showCancel: true,
        cancelText: '取消',
        confirmText: '继续',
      }),
      拨打电话: invoke('system.openURL', { url: '021-55550123' }),
    },
    {
      onLoad: () => console.log('已启动'),
    },
  ),
)

/** The connection that was opened last. */
let connectionId

/**
 * The first call starts the back end; later ones get the same promise, so requests and connections
 * share one process.
 */
const echoAddress = async () => `${await zuf.sample.getBackend()}/echo`

async function connect(page) {
  const server = (await echoAddress()).replace('http', 'ws')
  mini.call('websocket.open', { server }, ({ data }) => {
    // The callback may run for several answers. One that carries no id must not wipe out the id
    // needed for sending and closing.
    connectionId = data.connectionId ?? connectionId
    page.show('websocket', data)
  })
}

async function request(page) {
  const url = await echoAddress()
  // Calling invoke only builds the button's function; it still has to be given the page. It cannot
  // be built in advance as for the other buttons, since the address is known only after waiting.
  invoke('stream.fetch', { url, method: 'POST', body: '{"text":"你好"}', type: 'json' })(page)
}

Page(
  'pages/device',
  buttonPage({
    // This call returns its result directly, so it is shown without a callback.
    系统信息: (page) => page.show('系统信息', mini.getSystemInfoSync()),
    网络状态: invoke('native.getNetworkStatus'),
    请求授权: invoke('miniapp.authorize', { scope: 'scope.userInfo' }),
    用户信息: invoke('miniapp.getUserInfo'),
    写入剪贴板: invoke('native.setClipBoardContent', { value: '来自小程序' }),
    读取剪贴板: invoke('native.getClipBoardContent'),
    写入存储: invoke('native.writeData', { key: 'note', value: '已保存' }),
    读取存储: invoke('native.readData', { key: 'note' }),
    删除存储: invoke('native.deleteData', { key: 'note' }),
    可访问的域名: invoke('__miniapp.getServerList'),
    发送请求: request,
    建立连接: connect,
    // The params are built at each press. Passed to invoke they would be fixed while the page is
    // being defined, when connectionId is still undefined.
    发送消息: () => mini.call('websocket.send', { connectionId, message: '你好' }),
    断开连接: () => mini.call('websocket.close', { connectionId }),
  }),
)

Page(
  'pages/detail',
  buttonPage(
    {
      返回上一页: invoke('miniapp.back'),
      回到数据页: invoke('miniapp.switchTab', { url: 'pages/device' }),
    },
    {
      // Written as a method, not an arrow function, because it needs the page as this. Coming from
      // the first page, it shows the id 7.
      onLoad(query) {
        this.show('页面参数', query)
      },
    },
  ),
)
