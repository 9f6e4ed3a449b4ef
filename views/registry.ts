import { type AsyncComponentLoader, type Component, defineAsyncComponent, h, ref } from 'vue'
import { isWeb } from '@/app_shell/flags'
import { functionComponentMap } from '@/app_shell/functions/functionComponentMap'
import { useCommonStore } from '@/app_shell/store/common'
import LoadState from '@/components/common/load/LoadState.vue'

/**
 * A view is a file in any folder here that has the name from the table of function codes: "vyr-view-board" is
 * `VyrViewBoard.vue`. It gets the properties `params` and `functionParam`, and its code loads on first use.
 */
const files =
  // The samples are for developers and tests.
  import.meta.env.MODE === 'release'
    ? import.meta.glob<{ default: Component }>(['./**/Vyr*.vue', '!./samples/**'])
    : import.meta.glob<{ default: Component }>('./**/Vyr*.vue')

/**
 * Nothing is asked of a server that is away: Firefox asks once for a module, the build's code once for a style sheet,
 * and either would be missing for good.
 */
async function requireServer() {
  if (!isWeb || useCommonStore().networkStatus === 'ONLINE') return
  const { ok, status } = await fetch('/', { method: 'HEAD', cache: 'no-store' })
  if (!ok) throw new Error(`The server answers ${status}`)
}

const loaders = new Map(
  Object.entries(files).map(([path, load]) => [
    /(\w+)\.vue$/.exec(path)![1]!,
    () => requireServer().then(load),
  ]),
)

/** "vyr-a-h-stock-compare" → "VyrAHStockCompare" */
const fileNameOf = (name: string) =>
  name.replace(/(?:^|-)(\w)/g, (_, letter: string) => letter.toUpperCase())

function loaderOf(functionCode: string) {
  const name = functionComponentMap[functionCode]
  return name ? loaders.get(fileNameOf(name)) : undefined
}

/** Loads a view's code before the view can be shown, which says so itself should it fail. */
export const preloadView = (functionCode: string) => void loaderOf(functionCode)?.().catch(() => {})

const views = new Map<AsyncComponentLoader, Component>()
/** Grows when the user asks for a view again: whoever shows it then gets another one. */
const retries = ref(0)

function loadedView(load: AsyncComponentLoader) {
  function onRetry() {
    views.delete(load)
    retries.value++
  }
  return defineAsyncComponent({
    loader: load,
    // Without a server, or after an update of the files under a running terminal, which looks for code of its own version.
    errorComponent: () =>
      h(LoadState, { state: 'failed', onRetry }, { failure: () => '页面加载失败，请重新启动终端' }),
  })
}

/** The view of a function code; nothing for a web page or a dialog. */
export function viewOf(functionCode: string): Component | undefined {
  void retries.value
  const load = loaderOf(functionCode)
  if (!load) return undefined
  const view = views.get(load) ?? loadedView(load)
  views.set(load, view)
  return view
}
