/*
 * Turns a wish for in-depth material into a plan for its tab. A function that has an F9 entry
 * supplies kind and security itself; otherwise both come from the deep material in the shortcut
 * store. The two ways meet in `plan`, which has the address built and decides which open tab may
 * be reused. Whoever carries out the plan uses that test first, then the content.
 */
import type { F9Entry } from '@/app_shell/functions/f9Entries'
import { readerAddress } from '@/app_shell/embedded/pages'
import { f9EntryList, f9TabPrefix } from '@/app_shell/functions/functionCodeTables'
import { DEEP_MATERIAL, QUOTE } from '@/app_shell/functions/functionCodes'
import { useShortcutKeyStore } from '@/app_shell/store/shortcutKey'
import type { FunctionData } from '@/contract/account'
import { getTemplate, type ResearchTarget } from '../../addresses/pageAddress'
import { getF9Config, isSameKind, readResearchAddress } from '../../addresses/research'
import { pageOf } from '../../embedded/shownPages'
import { functionByCode } from '../../rights/authorities'
import { tabList } from '../mainTabs'
import type { ResearchPage, Tab } from '../tab'
import type { TabPlan, Wish } from './wish'

export const isResearch = ({ code, fn }: Wish) =>
  code === DEEP_MATERIAL ||
  f9EntryList.some(({ functionCode }) => functionCode === fn?.functionCode)

const kindOf = ({ f9config, deepMaterial }: Tab) => f9config?.prefix ?? deepMaterial?.categoryCode

/**
 * A tab fits by its kind or by the function that opened it. `plan` and `currentSection` share this
 * test, so the section is read from the same tab that is about to be reused.
 */
const serves =
  (kind: string | undefined, { id }: FunctionData) =>
  (tab: Tab) =>
    tab.code === DEEP_MATERIAL && (isSameKind(kindOf(tab), kind) || tab.functionId === id)

interface Material extends Pick<Tab, 'f9config' | 'deepMaterial'> {
  kind?: string
  title: string
  target: ResearchTarget
}

async function plan(fn: FunctionData, material: Material): Promise<TabPlan> {
  const { kind, title, target, ...source } = material
  // The name also decides about the history: a page whose name equals the last one there replaces
  // it, so another section of the same security adds no step back.
  const name = f9TabPrefix + title
  const url = await getTemplate(fn.functionParam, target)
  // Both sources are set to undefined before the given one is spread over them. An open tab takes
  // its content over by assignment, so a source left out here would survive from the page before
  // and falsify the tab's kind.
  const shown: ResearchPage = { name, url, f9config: undefined, deepMaterial: undefined, ...source }
  return {
    name,
    fits: serves(kind, fn),
    initial: { code: DEEP_MATERIAL, showSpin: true, historyTabs: [shown] },
    content: { ...shown, functionCode: fn.functionCode, functionId: fn.id },
  }
}

function planFunction(fn: FunctionData, f9config: F9Entry, nodeid?: string) {
  const { gilcode, label, prefix } = f9config
  const target = { gilcode, nodeid }
  return plan(fn, { f9config, kind: prefix, title: `${label.trim()} ${gilcode}`, target })
}

/** The section that the reader has come to in the open page of the same kind. */
async function currentSection(kind: string | undefined, fn: FunctionData) {
  const open = tabList.tabConfig.tabs.find(serves(kind, fn))
  const page = open && pageOf(open.id)
  const shown = readResearchAddress(page ? await readerAddress(page) : '')
  // The tab may have matched by its function alone and show another kind, whose section means
  // nothing here.
  return shown.kind === kind ? shown.nodeid : undefined
}

/** A screen has put its security into the store. */
async function planMaterial(): Promise<TabPlan> {
  const { deepMaterial } = useShortcutKeyStore()
  const { name, gilCode: gilcode, categoryCode: kind, funcID } = deepMaterial
  const fn = functionByCode(funcID)
  if (!fn?.functionParam) throw new Error(`The user has no research pages of the kind ${funcID}`)
  // Panels beside a quote name the section that they are about.
  const named = tabList.selected.value?.code === QUOTE ? deepMaterial.nodeid : undefined
  // An empty section counts as none, too, and the open page is asked instead.
  const nodeid = named || (await currentSection(kind, fn))
  return plan(fn, { deepMaterial, kind, title: `${name} ${gilcode}`, target: { gilcode, nodeid } })
}

/** A function of the menus shows its sample, or the security that an embedded page names. */
export async function planResearch({ fn, target, subject }: Wish): Promise<TabPlan> {
  const entry = await getF9Config(fn?.functionCode, subject)
  return fn && entry ? planFunction(fn, entry, target?.$nodeid) : planMaterial()
}
