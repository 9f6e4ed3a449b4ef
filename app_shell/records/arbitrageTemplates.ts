import { shallowRef } from 'vue'
import type { UserDataRecord } from '@/contract/server'
import { isEqual } from '../utils/objects'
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
import { recordsOf, type Stored } from './recordsOf'
import { families } from './request'
import { tryWrite } from './tryWrite'

const commonKeys = Object.keys(emptyCommonParam) as (keyof CommonParam)[]
const commonOf = (config: ArbitrageConfig) =>
  Object.fromEntries(commonKeys.map((key) => [key, config[key]])) as CommonParam

const isSystem = ({ name }: ArbitrageTemplate) => defaultTabName.includes(name)

/** Two terminals of a new user may both have stored the system's, which he cannot delete: the first of each counts. */
const isNoTwin = (template: ArbitrageTemplate, index: number, all: readonly ArbitrageTemplate[]) =>
  !isSystem(template) || all.findIndex(({ name }) => name === template.name) === index

const templatesIn = (stored: readonly UserDataRecord[]): ArbitrageTemplate[] =>
  stored
    .flatMap((record) => {
      const { name = '', config } = decodeBody<Partial<ArbitrageTemplate>>(record) ?? {}
      return config ? { id: record.id, name, config: { ...emptyConfig, ...config } } : []
    })
    .filter(isNoTwin)

/** The names of the system's templates stand for their ids until the service has them. */
const firstTemplates = systemTemplate.map((template) => ({ ...template, id: template.name }))
const isMeant = (id: string) => (template: ArbitrageTemplate) =>
  [template.id, template.name].includes(id)

const arbitrageParam = shallowRef<readonly ArbitrageTemplate[]>([])
const records = recordsOf(families.arbitrageTemplates, (stored) => {
  const templates = templatesIn(stored)
  arbitrageParam.value = templates.length ? templates : firstTemplates
})

const add = ({ add: addRecord }: Stored, name: string, config: ArbitrageConfig) =>
  addRecord({ value: encodeBody({ id: '', name, config }) })

/** Answers the templates: the system's, where there are none yet. */
async function begin(stored: Stored) {
  const templates = templatesIn(stored.records)
  if (!templates.length)
    for (const { name, config } of systemTemplate)
      templates.push({ id: await add(stored, name, config), name, config })
  return templates
}

/**
 * The next start begins with the template that the first one names. Another client may find another one there, so each
 * that is written names it.
 */
const activeIn = (templates: readonly ArbitrageTemplate[]) => templates[0]!.config.active
const naming = (active: string, { config, ...template }: ArbitrageTemplate) => ({
  ...template,
  config: { ...config, active },
})

/** Writes those templates that a change of one makes others of. `selected` names the one to begin with from now on. */
const change = (
  id: string,
  edit: (template: ArbitrageTemplate) => ArbitrageTemplate,
  selected?: string,
) =>
  tryWrite(() =>
    records.change(async (stored) => {
      const templates = await begin(stored)
      if (!templates.some(isMeant(id))) throw new Error(`The template ${id} is gone`)
      const active = selected ?? activeIn(templates)
      for (const template of templates) {
        const isTold = template !== templates[0] || template.config.active === active
        if (isTold && isEqual(edit(template), template)) continue
        await stored.update(template.id, (record) => {
          const [now = template] = templatesIn([record])
          return { value: encodeBody(naming(active, edit(now))) }
        })
      }
      return true
    }),
  )

/** Answers the new template's id. */
const copyTab = ({ name, config }: Omit<ArbitrageTemplate, 'id'>) =>
  tryWrite(() =>
    records.change(async (stored) => {
      const active = activeIn(await begin(stored))
      return add(stored, name, { ...config, active })
    }),
  )

/**
 * The templates of the arbitrage analysis. The user's own share their period and dates. A load that fails rejects; a
 * write that fails answers false.
 */
export const arbitrageTemplateService = {
  async getArbitrage() {
    if (!templatesIn(await records.load()).length) void records.begin(begin)
    return arbitrageParam.value
  },
  getData: () => arbitrageParam.value,

  /** Saves the configuration of one template; what it shares becomes that of all the user's own. */
  updateArbitrage(id: string, config: ArbitrageConfig) {
    const common = commonOf(config)
    return change(id, (template) => {
      if (isSystem(template)) return template
      const { active } = template.config
      const own = isMeant(id)(template) ? config : template.config
      return { ...template, config: { ...own, ...common, active } }
    })
  },

  copyTab,
  addTab(name: string) {
    const [first] = arbitrageParam.value
    const own = arbitrageParam.value.find((template) => !isSystem(template)) ?? first!
    return copyTab({ name, config: { ...emptyConfig, ...commonOf(own.config) } })
  },

  renameTab: (id: string, name: string) =>
    change(id, (template) => (isMeant(id)(template) ? { ...template, name } : template)),

  deleteTabById: (id: string) =>
    tryWrite(async () => {
      await records.change((stored) => stored.delete(id))
      return true
    }),

  /** The next start begins with this template. */
  selectTab: (name: string) => change(name, (template) => template, name),
}
