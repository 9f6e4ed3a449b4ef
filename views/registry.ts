import { defineAsyncComponent, type Component } from 'vue'
import { functionComponentMap } from '@/app_shell/functions/functionComponentMap'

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

const views = new Map<string, Component>()

/** The view of a function code; nothing for a web page or a dialog. */
export function viewOf(functionCode: string): Component | undefined {
  const name = functionComponentMap[functionCode]
  const load = name && loaders.get(fileNameOf(name))
  if (!load) return undefined
  const view = views.get(name) ?? defineAsyncComponent(load)
  views.set(name, view)
  return view
}
