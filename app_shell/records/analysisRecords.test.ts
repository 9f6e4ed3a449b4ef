import { beforeEach, describe, expect, it, vi } from 'vitest'
import type { WarningRecord } from '@/contract/alerts'
import type { StockCodeKey } from '@/contract/security'
import { base64Decode, base64Encode } from '../utils/base64Utils'
import type { CustomIndexRecord } from './customIndexes'

const publish = vi.fn()
const getWarningResult = vi.fn()
vi.mock('../zuf', () => ({
  zuf: fakeZuf({ channel: { publish }, api: { fin: { quote: { getWarningResult } } } }),
}))
vi.mock('../utils/log', () => ({ log: () => undefined }))

/** The service, for one family at a time. */
let stored: { id: string; name?: string; value: string }[]
let isDown: boolean
let writes: number
const whenUp =
  <Given extends unknown[], Answer>(run: (...given: Given) => Answer, counts = 1) =>
  async (...given: Given) => {
    if (isDown) throw new Error('down')
    writes += counts
    return run(...given)
  }
vi.mock('./request', () => ({
  families: {},
  recordsOf: () => ({
    get: whenUp(() => structuredClone(stored), 0),
    add: whenUp(async (fields: { value: string }) => {
      const id = `new${writes}`
      stored.push({ ...fields, id })
      // The first answer is overtaken by that to whatever is asked at the same time.
      if (id === 'new1') await new Promise((answer) => setImmediate(answer))
      return id
    }),
    update: whenUp((id: string, fields: object) =>
      Object.assign(
        stored.find((each) => each.id === id)!,
        fields,
      ),
    ),
    delete: whenUp((id: string) => (stored = stored.filter((each) => each.id !== id))),
  }),
}))

const record = (id: string, body: unknown, name?: string) => ({
  id,
  name,
  value: base64Encode(JSON.stringify(body)),
})
const broken = { id: 'broken', value: base64Encode('not json') }
const bodies = () => stored.map(({ value }) => JSON.parse(base64Decode(value)))

beforeEach(() => {
  vi.resetModules()
  vi.clearAllMocks()
  vi.useRealTimers()
  stored = []
  isDown = false
  writes = 0
})

describe('custom indices', () => {
  const body = { prod_codes: ['600000.XSHG'], calc_type: 1 } as CustomIndexRecord
  const start = async () => (await import('./customIndexes')).customIndexService

  it('refuses a name that is taken, also one that was never loaded or is being added', async () => {
    stored = [broken, record('1', body, '银行')]
    const service = await start()
    const taken = { success: false, errorMsg: '当前指数名称已经存在，请重新输入。' }
    const added = ['银 行', '白酒', '白酒'].map((name) => service.addIndex(name, body))
    expect(await Promise.all(added)).toEqual([taken, { success: true, data: 'new1' }, taken])
    expect(await service.deleteIndex('1')).toBe(true)
    const { isDeletedIndex } = await import('./customIndexes')
    const shown = ['1', 'new1'].map((prod_code) => ({ prod_code, finance_mic: 'XUDQ-I' }))
    expect(shown.map((each) => isDeletedIndex(each as StockCodeKey))).toEqual([true, false])
    expect(service.indexList).toEqual([{ ...body, id: 'new1', name: '白酒' }])
    expect(stored.map(({ id }) => id)).toEqual(['broken', 'new1'])
  })

  it('keeps what it has while the service is down', async () => {
    stored = [record('1', body, '银行')]
    const service = await start()
    await service.getIndex()
    isDown = true
    await expect(service.getIndex()).rejects.toThrow()
    expect(await service.addIndex('白酒', body)).toEqual({ success: false, errorMsg: '操作失败' })
    expect(await service.deleteIndex('1')).toBe(false)
    expect(service.indexList).toHaveLength(1)
  })
})

describe('the settings of the spread analysis', () => {
  const start = async () => (await import('./spreadParameters')).spreadParamService

  it('reads the first readable record, in either spelling', async () => {
    stored = [broken, record('7', { id: '', Config: { multiW: 2 } })]
    const service = await start()
    expect(await service.getSpread()).toEqual({ id: '7', name: '价差分析', config: { multiW: 2 } })
    expect(writes).toBe(0)
  })

  it('never makes a second record: not after a failed load, nor by two saves at once', async () => {
    const service = await start()
    expect(service.getData().config).toMatchObject({ multiProdCode: 'IF888' })
    const ids = await Promise.all([1, 2].map((multiW) => service.updateSpread({ multiW })))
    expect(ids).toEqual(['new1', 'new1'])

    vi.resetModules()
    const later = await start()
    isDown = true
    await expect(later.getSpread()).rejects.toThrow()
    expect(await later.updateSpread({ multiW: 3 })).toBe(false)
    isDown = false
    await later.updateSpread({ multiW: 4 })
    expect(bodies()).toEqual([{ id: 'new1', name: '价差分析', config: { multiW: 4 } }])
  })
})

describe('arbitrage templates', () => {
  async function start() {
    const { arbitrageTemplateService: service } = await import('./arbitrageTemplates')
    await Promise.all([service.getArbitrage(), service.getArbitrage()])
    return service
  }

  it("gives a new user the system's two, once, and does not rewrite them", async () => {
    stored = [broken]
    const service = await start()
    const [basis, beans] = service.getData()
    expect([basis, beans]).toMatchObject([
      {
        id: 'new1',
        name: '沪深300期现套利',
        config: { shortDisplayProdCode: '000300', multiW: 1 },
      },
      { id: 'new2', name: '豆一豆粕套利', config: { multiProdCode: 'A9888', CNYType: true } },
    ])
    await service.updateArbitrage(basis!.id, basis!.name, { ...basis!.config, multiW: 5 })
    expect([writes, stored.length]).toEqual([2, 3])
  })

  it('shows the first templates in the order in which the next start finds them', async () => {
    const { arbitrageTemplateService: service } = await import('./arbitrageTemplates')
    const names = (await service.getArbitrage()).map(({ name }) => name)
    expect(names).toEqual(bodies().map(({ name }) => name))
  })

  it("shares the common parameters among the user's own templates only", async () => {
    const service = await start()
    await service.addTab('甲')
    await service.addTab('乙')
    const { id, config } = service.getData()[2]!
    await service.updateArbitrage(id, '甲', { ...config, timelineType: 1, multiW: 3 })
    await service.addTab('丙')
    service.selectTab('乙')
    expect(await service.updateAllTabs()).toBe(true)
    expect(bodies().map(({ config: c }) => [c.timelineType, c.multiW, c.active].join())).toEqual([
      '0,1,乙',
      '0,1,乙',
      '1,3,乙',
      '1,1,乙',
      '1,1,乙',
    ])
    await service.renameTab(2, '丁')
    await service.deleteTab(3)
    const names = () => service.getData().map(({ name }) => name)
    expect(names().slice(2)).toEqual(['丁', '丙'])
    await service.getArbitrage()
    expect(names().slice(2)).toEqual(['丁', '丙'])
  })

  it('reports every failure, and changes nothing', async () => {
    const service = await start()
    const before = structuredClone(service.getData())
    isDown = true
    await expect(service.getArbitrage()).rejects.toThrow()
    const tried = [service.renameTab(0, '丁'), service.deleteTab(0), service.updateAllTabs()]
    expect(await Promise.all(tried)).toEqual([false, false, false])
    expect(service.getData()).toEqual(before)
  })
})

describe('price alerts', () => {
  const bank = { prod_code: '600000', finance_mic: 'XSHG' }
  const texts = { warning_detail: '涨幅高于', warning_value: 5, warning_unit: '%' }
  const alert = (end_time: string) => ({ ...bank, ...texts, status: 1, end_time }) as WarningRecord
  const start = async () => (await import('./priceAlerts')).warningService

  it('watches an alert up to its last day', async () => {
    vi.setSystemTime(new Date(2024, 2, 5, 23))
    stored = [record('1', alert('2024-03-04')), broken, record('2', alert('2024-03-05'))]
    const service = await start()
    expect(await service.getWarning()).toMatchObject([
      { id: '1', status: 2, warning_content: '涨幅高于5%' },
      { id: '2', status: 1, isUpdate: false },
    ])
    expect(service.getCurrCodeInWarning(bank)?.id).toBe('2')
  })

  it('can change and delete an alert that was just added', async () => {
    const service = await start()
    await service.addWarning(alert('2999-01-01'))
    const added = service.getCurrCodeInWarning(bank)!
    expect(await service.updateWarning({ ...added, warning_value: 6 })).toBe('new1')
    expect([...service.warningList, ...bodies()].map((each) => each.warning_value)).toEqual([6, 6])
    await service.deleteWarning(added.id)
    expect([service.warningList, stored]).toEqual([[], []])
  })

  it('keeps what has struck when a later answer is empty', async () => {
    const service = await start()
    const struck = { prod_code: '600000', hq_type_code: 'XSHG', read_flag: 0 }
    getWarningResult.mockResolvedValueOnce({ data: { qsp_alert: [struck] } })
    expect(await service.getWarningResult()).toEqual([{ ...struck, finance_mic: 'XSHG' }])
    getWarningResult.mockResolvedValueOnce({ data: { qsp_alert: [] } })
    expect(await service.getWarningResult()).toEqual([])
    expect(service.getCurrCodeReadFlag(bank)).toBe(true)
    expect(publish.mock.calls).toEqual([['warning_result_update', undefined]])
  })
})
