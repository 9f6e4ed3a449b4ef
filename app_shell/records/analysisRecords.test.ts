import { beforeEach, describe, expect, it, vi } from 'vitest'
import type { WarningRecord } from '@/contract/alerts'
import type { StockCodeKey } from '@/contract/security'
import { base64Decode, base64Encode } from '../utils/base64Utils'
import type { CustomIndexRecord } from './customIndexes'
import type * as fake from './fakeService'

const publish = vi.fn()
const getWarningResult = vi.fn()
vi.mock('../zuf', () => ({
  zuf: fakeZuf({ channel: { publish }, api: { fin: { quote: { getWarningResult } } } }),
}))
vi.mock('../utils/log', () => ({ log: () => undefined }))

vi.mock('./request', async (actual) => {
  const { families } = await actual<typeof import('./request')>()
  // All of them keep their records in one place.
  const shared = Object.entries(families).map(([name, family]) => [name, { ...family, pid: 'any' }])
  // Each test has a service of its own.
  const send = async (...given: Parameters<typeof fake.send>) =>
    (await import('./fakeService')).send(...given)
  return { families: Object.fromEntries(shared), send }
})

const record = (id: string, body: unknown, name = '') => ({
  id,
  name,
  value: base64Encode(JSON.stringify(body)),
})
const broken = { id: 'broken', name: '', value: base64Encode('not json') }

let service: typeof fake.service
const stored = () => service.records.any!
const bodies = () => stored().map(({ value }) => JSON.parse(base64Decode(value!)))
const ids = () => stored().map(({ id }) => id)

/** The service begins with these records. */
async function have(...records: { id: string; name?: string; value: string }[]) {
  vi.resetModules()
  ;({ service } = await import('./fakeService'))
  service.records.any = records
}

/** Lets a change wait until it is believed that something is missing. */
const inTime = async <T>(change: Promise<T>) => {
  await vi.advanceTimersByTimeAsync(10_000)
  return change
}

beforeEach(() => {
  vi.clearAllMocks()
  vi.useFakeTimers({
    toFake: ['Date', 'performance', 'setTimeout', 'clearTimeout'],
    now: new Date(2024, 2, 5, 23),
  })
})

describe('custom indices', () => {
  const body = { prod_codes: ['600000.XSHG'], calc_type: 1 } as CustomIndexRecord
  async function start(...records: Parameters<typeof have>) {
    await have(...records)
    return (await import('./customIndexes')).customIndexService
  }

  it('refuses a name that is taken, also one that was never loaded or is being added', async () => {
    const index = await start(broken, record('1', body, '银行'))
    const taken = { success: false, errorMsg: '当前指数名称已经存在，请重新输入。' }
    const added = ['银 行', '白酒', '白酒'].map((name) => index.addIndex(name, body))
    expect(await inTime(Promise.all(added))).toEqual([
      taken,
      { success: true, data: ids().at(-1) },
      taken,
    ])
    expect(await index.deleteIndex('1')).toBe(true)
    const { isDeletedIndex } = await import('./customIndexes')
    const shown = ['1', ids().at(-1)!].map((prod_code) => ({ prod_code, finance_mic: 'XUDQ-I' }))
    expect(shown.map((each) => isDeletedIndex(each as StockCodeKey))).toEqual([true, false])
    expect(index.indexList).toEqual([{ ...body, id: ids()[1], name: '白酒' }])
  })

  it('keeps what it has while the service is down', async () => {
    const index = await start(record('1', body, '银行'))
    await index.getIndex()
    service.isDown = true
    await expect(index.getIndex()).rejects.toThrow()
    expect(await index.addIndex('白酒', body)).toEqual({ success: false, errorMsg: '操作失败' })
    expect(await index.deleteIndex('1')).toBe(false)
    expect(index.indexList).toHaveLength(1)
  })
})

describe('the settings of the spread analysis', () => {
  async function start(...records: Parameters<typeof have>) {
    await have(...records)
    return (await import('./spreadParameters')).spreadParamService
  }

  it('reads the first readable record, in either spelling', async () => {
    const spread = await start(broken, record('7', { id: '', Config: { multiW: 2 } }))
    expect(await spread.getSpread()).toEqual({ id: '7', name: '价差分析', config: { multiW: 2 } })
  })

  it('keeps one record, whether it was loaded or not', async () => {
    const spread = await start()
    expect(spread.getData().config).toMatchObject({ multiProdCode: 'IF888' })
    const saved = await inTime(Promise.all([1, 2].map((multiW) => spread.updateSpread({ multiW }))))
    expect(saved).toEqual([ids()[0], ids()[0]])
    expect(bodies()).toMatchObject([{ name: '价差分析', config: { multiW: 2 } }])
    service.isDown = true
    expect(await spread.updateSpread({ multiW: 3 })).toBe(false)
    expect(spread.getData()).toMatchObject({ id: ids()[0], config: { multiW: 2 } })
  })
})

describe('arbitrage templates', () => {
  async function start(...records: Parameters<typeof have>) {
    await have(...records)
    const { arbitrageTemplateService: templates } = await import('./arbitrageTemplates')
    await templates.getArbitrage()
    return templates
  }

  it("shows a new user the system's two at once, which the service gets once it surely has none", async () => {
    const templates = await start(broken)
    const expected = [
      { name: '沪深300期现套利', config: { shortDisplayProdCode: '000300', multiW: 1 } },
      { name: '豆一豆粕套利', config: { multiProdCode: 'A9888', CNYType: true } },
    ]
    expect(templates.getData()).toMatchObject(expected)
    expect(ids()).toEqual(['broken'])
    await vi.advanceTimersByTimeAsync(10_000)
    expect(templates.getData()).toMatchObject(
      expected.map((each, i) => ({ ...each, id: ids()[i + 1] })),
    )
  })

  it("shows each of the system's once, also where two terminals have stored it", async () => {
    const names = ['沪深300期现套利', '甲', '沪深300期现套利', '甲']
    const templates = await start(
      ...names.map((name, index) => record(`${index}`, { name, config: {} })),
    )
    expect(templates.getData().map(({ id }) => id)).toEqual(['0', '1', '3'])
  })

  it("shares the common parameters among the user's own templates only", async () => {
    const templates = await start()
    const added = await inTime(Promise.all(['甲', '乙'].map(templates.addTab)))
    const { config } = templates.getData()[2]!
    await templates.updateArbitrage(String(added[0]), { ...config, timelineType: 1, multiW: 3 })
    await templates.addTab('丙')
    await templates.selectTab('乙')
    const summary = () => bodies().map(({ config: c }) => [c.timelineType, c.multiW].join())
    expect(summary()).toEqual(['0,1', '0,1', '1,3', '1,1', '1,1'])
    expect(bodies()[0].config.active).toBe('乙')

    const [basis] = templates.getData()
    await templates.updateArbitrage(basis!.id, { ...basis!.config, multiW: 5 })
    expect(summary()).toEqual(['0,1', '0,1', '0,3', '0,1', '0,1'])
    // Also a client that lists one of them first begins with the selected one.
    expect(bodies().map(({ config: c }) => c.active)).toEqual(['乙', '', '乙', '乙', '乙'])
  })

  it('changes a template as it is now, and fails for one that was deleted elsewhere', async () => {
    const config = { multiW: 2 }
    const templates = await start(
      record('1', { name: '甲', config }),
      record('2', { name: '乙', config }),
    )
    stored()[0]!.value = record('', { name: '甲', config: { multiW: 7 } }).value
    expect(await templates.renameTab('1', '丁')).toBe(true)
    expect(bodies()[0]).toMatchObject({ name: '丁', config: { multiW: 7 } })
    stored().pop()
    expect(await inTime(templates.renameTab('2', '丙'))).toBe(false)
    expect(templates.getData().map(({ name }) => name)).toEqual(['丁'])
  })

  it('reports every failure, and changes nothing', async () => {
    const templates = await start(record('1', { name: '甲', config: {} }))
    const before = structuredClone(templates.getData())
    service.isDown = true
    await expect(templates.getArbitrage()).rejects.toThrow()
    const tried = [templates.renameTab('1', '丁'), templates.deleteTabById('1')]
    expect(await Promise.all(tried)).toEqual([false, false])
    expect(templates.getData()).toEqual(before)
  })
})

describe('price alerts', () => {
  const bank = { prod_code: '600000', finance_mic: 'XSHG' }
  const texts = { warning_detail: '涨幅高于', warning_value: 5, warning_unit: '%' }
  const alert = (end_time: string) => ({ ...bank, ...texts, status: 1, end_time }) as WarningRecord
  async function start(...records: Parameters<typeof have>) {
    await have(...records)
    return (await import('./priceAlerts')).warningService
  }

  it('watches an alert up to its last day', async () => {
    const alerts = [record('1', alert('2024-03-04')), broken, record('2', alert('2024-03-05'))]
    const warnings = await start(...alerts)
    expect(await warnings.getWarning()).toMatchObject([
      { id: '1', status: 2, warning_content: '涨幅高于5%' },
      { id: '2', status: 1, isUpdate: false },
    ])
    expect(warnings.getCurrCodeInWarning(bank)?.id).toBe('2')
  })

  it('can change and delete an alert that was just added', async () => {
    const warnings = await start()
    const id = await inTime(warnings.addWarning(alert('2999-01-01')))
    const added = warnings.getCurrCodeInWarning(bank)!
    expect(await warnings.updateWarning({ ...added, warning_value: 6 })).toBe(id)
    expect([...warnings.warningList, ...bodies()].map((each) => each.warning_value)).toEqual([6, 6])
    await warnings.deleteWarning(added.id)
    expect([warnings.warningList, stored()]).toEqual([[], []])
  })

  it('saves what is added at once in one change, but for what is refused', async () => {
    const warnings = await start(record('1', alert('2999-01-01')))
    const { unsavedChanges } = await import('./recordsOf')
    service.refuses = () => service.writes.length === 2
    const days = ['2999-01-02', '2999-01-03', '2999-01-04']
    const added = days.map((day) => warnings.addWarning(alert(day)))
    await Promise.resolve().then(() => {})
    expect(unsavedChanges.value).toBe(1)
    expect(await Promise.all(added)).toEqual([expect.any(String), false, expect.any(String)])
    expect(warnings.warningList.map((each) => each.end_time)).toEqual([
      '2999-01-01',
      '2999-01-02',
      '2999-01-04',
    ])
  })

  it('keeps what has struck when a later answer is empty', async () => {
    const warnings = await start()
    const struck = { prod_code: '600000', hq_type_code: 'XSHG', read_flag: 0 }
    getWarningResult.mockResolvedValueOnce({ data: { qsp_alert: [struck] } })
    expect(await warnings.getWarningResult()).toEqual([{ ...struck, finance_mic: 'XSHG' }])
    getWarningResult.mockResolvedValueOnce({ data: { qsp_alert: [] } })
    expect(await warnings.getWarningResult()).toEqual([])
    expect(warnings.getCurrCodeReadFlag(bank)).toBe(true)
    expect(publish.mock.calls).toEqual([['warning_result_update', undefined]])
  })
})
