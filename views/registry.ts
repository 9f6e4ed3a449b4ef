import { type AsyncComponentLoader, type Component, defineAsyncComponent, h, ref } from 'vue'
import { CODE_IS_MISSING, lateCode } from '@/app_shell/bootstrap/lateCode'
import { functionComponentMap } from '@/app_shell/functions/functionComponentMap'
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

const loaders = new Map(
  Object.entries(files).map(([path, load]) => [/(\w+)\.vue$/.exec(path)![1]!, lateCode(load)]),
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
    errorComponent: () =>
      h(LoadState, { state: 'failed', onRetry }, { failure: () => CODE_IS_MISSING }),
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
