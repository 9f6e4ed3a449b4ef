/*
 * Holds the reactive state of one simulated phone and joins it to the host that runs the
 * mini-program. The host changes the state through the callbacks given to `init`, and the view's
 * wishes go back through the handle that `init` promises. Some methods serve both directions, so a
 * tab switched by the host and one tapped by the user take the same path. Pages are stacked by a
 * layer counter that all phones share.
 */
import { ref, shallowReactive } from 'vue'
import { zuf } from '@/app_shell/zuf'
import type {
  AppletDialog,
  AppletHandle,
  PageMeta,
  Phone,
  PostPatch,
  SimulatorMethods,
  TabBar,
} from '@/contract/services/applet'
import { createRefresh } from './refresh'
import { createToast } from './toast'

export interface Layer extends PageMeta {
  /** Tells a view from the one that showed the same path before. */
  key: number
  zIndex: number
  ready(postPatch: PostPatch): void
}

export interface Badge {
  badgeIndex: number
  /** 0 a point, 1 a text. */
  badgeType: number
  badgeValue: string
}

export type DialogKind = 'modal' | 'authorize' | 'makePhoneCall'

export type PhoneModel = ReturnType<typeof createPhone>

/** Layers of all phones of the window: the page that was touched last lies on top. */
let layers = 0
/**
 * Numbers only grow and are never given back: the first page opened lies at 15, the next one at
 * 30, even if it belongs to another phone.
 */
const nextLayer = () => (layers += 15)

/** What a phone shows of a mini-program, kept as its host says. */
export function createPhone(appletPath: string, emit: (name: string, detail: object) => void) {
  const pages = ref<Layer[]>([])
  const tabBar = ref<TabBar>({ list: [] })
  const currentTabIndex = ref(0)
  const badgeList = ref<Badge[]>([])
  const template = ref('')
  const isloading = ref(true)
  const dialogs = shallowReactive(new Map<DialogKind, AppletDialog>())
  const toast = createToast(appletPath)
  const refresh = createRefresh()

  // Actions wait for the handle and then run in the order they were asked for. `miniapp` is
  // declared further down, so nothing may call this before `init` has returned.
  const withHost = (action: (host: AppletHandle) => unknown) => void miniapp.then(action)

  function changePage(id: string, change: Partial<Layer>) {
    for (const page of pages.value) if (page.id === id) Object.assign(page, change)
  }

  function clear() {
    pages.value = []
    dialogs.clear()
    toast.show(null)
    refresh.stop()
  }

  const methods: SimulatorMethods = {
    changeTab({ pagePath }, index) {
      currentTabIndex.value = index
      withHost((host) => host.loadPage(pagePath, true))
      // The path of a tab's page serves as its id. A page that is already open is raised to the
      // top; if there is none yet, this changes nothing and `openPage` gives the new page its
      // layer.
      changePage(pagePath, { zIndex: nextLayer() })
    },
    initBadgeList(count, type = 0, value = '') {
      // Goes through `methods` rather than `this`, because the function is also handed to `init`
      // detached from its object.
      for (let index = 0; index < count; index++) methods.setTabBarBadge(index, type, value)
    },
    setTabBarBadge(badgeIndex, badgeType, badgeValue) {
      badgeList.value[badgeIndex] = { badgeIndex, badgeType, badgeValue }
    },
    navigateBack() {
      withHost((host) => host.navigateBack())
      toast.show(null)
    },
    refresh: refresh.start,
    stopRefresh: refresh.stop,
    reload() {
      // The old pages must go before the host reloads, or the ones it opens anew would be cleared
      // with them. The tab bar and its badges stay.
      clear()
      withHost((host) => host.reload())
      currentTabIndex.value = 0
    },
  }

  // At most one dialog of a kind is kept; a later one takes the place of the earlier.
  const showDialog = (kind: DialogKind) => (dialog: AppletDialog) => void dialogs.set(kind, dialog)

  void zuf.api.applet.loadTemplate('', (address) => void (template.value = address))
  const miniapp = zuf.api.applet.init({
    path: appletPath,
    recorder: (entry) => emit('log', entry),
    request: (params) => emit('request', params),
    openPage(page, ready) {
      isloading.value = true
      // The same number becomes key and layer. Raising the page later changes only `zIndex`, so
      // the key still names the same view.
      const zIndex = nextLayer()
      pages.value.push({
        ...page,
        key: zIndex,
        zIndex,
        // Wraps the host's callback: the view calls it when it can take patches, which ends the
        // loading and passes `postPatch` on.
        ready(postPatch) {
          isloading.value = false
          ready(postPatch)
        },
      })
    },
    closePage() {
      pages.value.pop()
      // The closed page may have been the one that everybody waited for.
      isloading.value = false
    },
    // Merges just the fields that `page` brings into the open page of that id.
    updateCuccentPage: (page) => changePage(page.id, page),
    tabBar: (next) => void (tabBar.value = next ?? { list: [] }),
    modal: showDialog('modal'),
    authorize: showDialog('authorize'),
    makePhoneCall: showDialog('makePhoneCall'),
    toast: toast.show,
    switchTab: methods.changeTab,
    initBadgeList: methods.initBadgeList,
    tabBarBadge: methods.setTabBarBadge,
    startPullDownRefresh: refresh.start,
    stopPullDownRefresh: refresh.stop,
  })

  return {
    appletPath,
    pages,
    tabBar,
    currentTabIndex,
    badgeList,
    template,
    isloading,
    dialogs,
    toast: toast.shown,
    litPoint: refresh.litPoint,
    methods,
    execute: (script: string) => withHost((host) => host.execute(script)),
    measured: (width: number, height: number) =>
      withHost((host) => host.setWidthAndHeight(width, height)),
    setPhone: (phone?: Phone) => withHost((host) => host.setPhone(phone)),
    // The host gets the answer before the dialog disappears; a kind that is not open is passed
    // over.
    choose(kind: DialogKind, isConfirmed: boolean) {
      dialogs.get(kind)?._click(isConfirmed)
      dialogs.delete(kind)
    },
    close() {
      // Also stops the timers of the toast and the refreshing points, which would otherwise run on
      // after the phone is gone.
      clear()
      withHost((host) => host.close())
    },
  }
}
