// @vitest-environment happy-dom
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import type { Tab } from '../tabs/tab'

vi.mock('@/app_shell/zuf', () => {
  // Answers alike for whatever code is asked, so '600519' and 'XSHG' in the first research case
  // come from this lookup and not from cutting up the gilcode.
  const getSecurityByGilCode = async () => [{ prod_code: '600519', finance_mic: 'XSHG' }]
  return { zuf: fakeZuf({ api: { fin: { plate: { getSecurityByGilCode } } } }) }
})
const { useShortcutKeyStore } = await import('@/app_shell/store/shortcutKey')
const { noteSecrets } = await import('../addresses/secrets')
const { authorities } = await import('../rights/authorities')
const { shareOf } = await import('./share')

setActivePinia(createPinia())
// 'TICKS' differs from the 'OWN' that each tab gets below, which shows that the code in the user's
// rights goes before the one on the tab.
authorities.value.functionDatas.push({ functionCmd: '10104', functionCode: 'TICKS' } as never)
useShortcutKeyStore().setTickDetailStock({
  prod_code: '000001',
  finance_mic: 'XSHE',
  hq_type_code: 'ESA.M',
  prod_name: '平安银行',
})
// A value noted here is to vanish from an address whatever its parameter is called: the last case
// has it under `t`.
noteSecrets('earlier-secret')

/**
 * The tab is spread last, so a case can replace the name, as the home page below does.
 */
const share = (tab: object) =>
  shareOf({ name: 'name', functionCode: 'OWN', ...tab } as Tab, 'title')
const page = (url: string) => ({ code: '', isThird: true, url })

it.each([
  [{ code: '10200', functionParam: 'plate' }, 'OWN', ['plate', 'name']],
  [{ code: '10104' }, 'TICKS', ['000001', 'XSHE.ESA.M', '平安银行']],
  [
    { code: 'MBQ10002-F9', f9config: { functionCode: 'F9', gilcode: '600519.SH' } },
    'F9',
    ['QuoteF9', '600519', 'XSHG'],
  ],
  [
    { code: 'MBQ10002-F9', deepMaterial: { funcID: 'F9', code: '00700', hqMarketCode: 'XHKG-M' } },
    'F9',
    ['QuoteF9', '00700', 'XHKG-M'],
  ],
  [page('https://a.example/?id=1&token=x&b=2'), 'newtab', ['https://a.example/?id=1&b=2', 'name']],
  [
    page('https://a.example/?token=x#/news?id=1&loginAppKey=y'),
    'newtab',
    ['https://a.example/#/news?id=1', 'name'],
  ],
  [page('https://a.example/?t=earlier-secret'), 'newtab', ['https://a.example/?t=', 'name']],
])('shares %j', async (tab, functionCode, param) => {
  // The title comes from the argument and not from the tab, whose name goes into `param` only in
  // some cases.
  expect(await share(tab)).toEqual({ functionCode, title: 'title', param })
})

// '2010' is personal only together with this name; the other two are so by their code alone.
it.each([{ code: '2010', name: '首页' }, { code: '10000' }, { code: '10105' }])(
  'keeps %j to the user',
  async (tab) => expect(await share(tab)).toBeUndefined(),
)
