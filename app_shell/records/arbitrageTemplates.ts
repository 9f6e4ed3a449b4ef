import { inTurn } from '../utils/inTurn'
import {
  type ArbitrageConfig,
  type ArbitrageTemplate,
  type CommonParam,
  defaultTabName,
  emptyCommonParam,
  emptyConfig,
  systemTemplate,
} from './arbitrageConfig'
import { decodeBody, encodeBody } from './jsonBody'
import { families, recordsOf } from './request'
import { tryWrite } from './tryWrite'

const records = recordsOf(families.arbitrageTemplates)
let arbitrageParam: ArbitrageTemplate[] = []
let commonParam = { ...emptyCommonParam }

const commonKeys = Object.keys(emptyCommonParam) as (keyof CommonParam)[]
const commonOf = (config: ArbitrageConfig) =>
  Object.fromEntries(commonKeys.map((key) => [key, config[key]])) as CommonParam

const isSystem = (name: string) => defaultTabName.includes(name)

/** What a load takes of a template. The selected one is read from the first alone, which stands for itself by default. */
function gistOf({ id, name, config }: ArbitrageTemplate) {
  const isFirst = id === arbitrageParam[0]?.id
  return JSON.stringify({ ...config, active: isFirst && (config.active || name) })
}

/** The gist of each template as the server has it. */
const onServer = new Map<string, string>()

/** Answers the template as it is kept from now on, or false. */
const updateCurrentTab = ({ id, name, config }: ArbitrageTemplate) =>
  tryWrite(async () => {
    const template = { id, name, config: { ...config } }
    const fields = { value: encodeBody(template) }
    if (id) {
      await records.update(id, fields)
      arbitrageParam = arbitrageParam.map((kept) => (kept.id === id ? template : kept))
    } else {
      template.id = await records.add(fields)
      arbitrageParam = [...arbitrageParam, template]
    }
    onServer.set(template.id, gistOf(template))
    return template
  })

/** Saves one template, whose common parameters become those of all the user's own. */
async function updateArbitrage(id: string, name: string, config: ArbitrageConfig) {
  if (commonKeys.some((key) => config[key] !== commonParam[key])) {
    commonParam = commonOf(config)
    for (const kept of arbitrageParam)
      if (!isSystem(kept.name)) Object.assign(kept.config, commonParam)
  }
  const template = { id, name, config }
  return id && isSystem(name) ? template : updateCurrentTab(template)
}

const allSaved = async (writes: Promise<unknown>[]) => (await Promise.all(writes)).every(Boolean)

/** Writes one template after the other, so that the next load finds them in the same order. */
async function saveSystemPlate() {
  const saved = []
  for (const { name, config } of systemTemplate) saved.push(await updateArbitrage('', name, config))
  return saved.every(Boolean)
}

async function load() {
  arbitrageParam = (await records.get()).flatMap((record) => {
    const { name = '', config } = decodeBody<Partial<ArbitrageTemplate>>(record) ?? {}
    return config ? { id: String(record.id), name, config: { ...emptyConfig, ...config } } : []
  })
  for (const template of arbitrageParam) onServer.set(template.id, gistOf(template))
  const [first] = arbitrageParam
  if (first) commonParam = commonOf(first.config)
  else await saveSystemPlate()
  if (!arbitrageParam.length) throw new Error('The first arbitrage templates could not be saved')
  return arbitrageParam
}

const deleteTabById = (id: string) =>
  tryWrite(async () => {
    await records.delete(id)
    arbitrageParam = arbitrageParam.filter((kept) => kept.id !== id)
    return true
  })

const copyTab = ({ name, config }: Omit<ArbitrageTemplate, 'id'>) =>
  updateCurrentTab({ id: '', name, config })

/** The templates of the arbitrage analysis. A load that fails rejects; a write that fails answers false. */
export const arbitrageTemplateService = {
  /** In turn: two loads at once would each give a new user the system's templates. */
  getArbitrage: inTurn(load),
  getData: () => arbitrageParam,
  get commonParam() {
    return commonParam
  },
  updateArbitrage,
  updateCurrentTab,
  saveSystemPlate,
  copyTab,
  deleteTabById,
  addTab: (name: string) => copyTab({ name, config: { ...emptyConfig, ...commonParam } }),

  async renameTab(index: number, name: string) {
    const template = arbitrageParam[index]
    return !!template && updateCurrentTab({ ...template, name })
  },
  async deleteTab(index: number) {
    const template = arbitrageParam[index]
    return !!template && deleteTabById(template.id)
  },
  selectTab(name: string) {
    commonParam.active = name
    for (const { config } of arbitrageParam) config.active = name
  },
  /** Saves the templates that have changed along with another one: by the selection, or by the common parameters. */
  updateChangedTabs: () =>
    allSaved(
      arbitrageParam.filter((kept) => gistOf(kept) !== onServer.get(kept.id)).map(updateCurrentTab),
    ),
  /** Answers whether all were saved. */
  updateAllTabs: () => allSaved(arbitrageParam.map(updateCurrentTab)),
}
