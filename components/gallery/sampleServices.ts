/*
 * Puts a global `zuf` in place whose services answer from sample quotes, do nothing, or hand files
 * to the browser as downloads. A save runs through two of them: `showDialog` yields a path, and
 * `writeFile` downloads the content under it.
 */
import { provideLookups, type PageLookups } from '@/app_shell/utils/lookups'
import { download } from '@/components/common/export/download'
import type { WizardQuery } from '@/contract/services/market'
import type { DialogRequest } from '@/contract/services/platform'
import { sampleQuotes } from './sampleQuotes'

/**
 * The fourth security carries the mark of an expired one in its name.
 */
const securities = sampleQuotes.map(({ prod_code, finance_mic, prod_name }, index) => ({
  prod_code,
  finance_mic,
  display_prod_code: prod_code,
  prod_name: index === 3 ? `${prod_name}(已到期)` : prod_name!,
  categroyName: finance_mic,
}))

const nothing = async () => {}

/**
 * Handlers given to `subscribe` are dropped, so no topic ever reaches them.
 */
const channel = { publish: nothing, subscribe: nothing, unSubscribe: nothing }

const api = {
  logger: { log: console.log },
  platform: {
    publish: nothing,
    // Answers at once with the suggested path, as if the user had accepted it; without a
    // suggestion the path is undefined.
    showDialog: async ({ options }: DialogRequest) => ({ filePath: options?.defaultPath }),
  },
  excel: { exportImage: download },
  fs: {
    // `btoa` takes characters up to code 255, so each byte becomes one character first.
    writeFile: ({ path, content }: { path: string; content: Uint8Array }) =>
      download(`data:;base64,${btoa(String.fromCharCode(...content))}`, path),
  },
  fin: {
    cache: {
      // Calls back before it returns. Code and name are searched as one joined text.
      getWizardData: ({ inputKey }: WizardQuery, answer: (found: object[]) => void) =>
        answer(securities.filter((each) => (each.prod_code + each.prod_name).includes(inputKey))),
      getHqTypeCode: nothing,
      getProdDetail: nothing,
      getProductList: () => [],
    },
  },
}

/** The gallery is a page in any browser. These stand in for the terminal's services, before a widget is loaded. */
export function installSampleServices() {
  Object.assign(globalThis, { zuf: { api, channel } })
  provideLookups({ watchLists: () => ({}) } as PageLookups)
}
