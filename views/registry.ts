import { defineAsyncComponent, h, type AsyncComponentLoader, type Component } from 'vue'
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
  Object.entries(files).map(([path, load]) => [/(\w+)\.vue$/.exec(path)![1]!, load]),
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

/** Shown, for one, after an update of the files under a running terminal, which looks for code of its own version. */
const errorComponent = () =>
  h(LoadState, { state: 'empty' }, () => h('p', '页面加载失败，请重新启动终端'))

const views = new Map<AsyncComponentLoader, Component>()

/** The view of a function code; nothing for a web page or a dialog. */
export function viewOf(functionCode: string): Component | undefined {
  const load = loaderOf(functionCode)
  if (!load) return undefined
  const view = views.get(load) ?? defineAsyncComponent({ loader: load, errorComponent })
  views.set(load, view)
  return view
}
