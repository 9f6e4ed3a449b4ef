/*
 * Takes securities from a spreadsheet into the shown group. The user picks a file on the desktop
 * or in the browser, a worker thread reads it, and the rows are matched with the product list, rid
 * of those that the group holds and looked up in the code table before they are saved. The steps
 * run strictly in turn, and onStep tells when reading and saving begin. Errors from any of them
 * end in one place, which logs them and shows a tip.
 */
import { isWeb } from '@/app_shell/flags'
import type { Watched } from '@/app_shell/records/watchLists'
import { answerOfThread } from '@/app_shell/utils/answerOfThread'
import { logFailure } from '@/app_shell/utils/logFailure'
import { within } from '@/app_shell/utils/timing'
import { zuf } from '@/app_shell/zuf'
import { showTip } from '@/components/common/dialogs/boxes'
import { showFileDialog } from '@/components/common/dialogs/fileDialog'
import { identityOf, keyOf } from '@/dictionaries/identity/securities'
import type { Members } from '../useMembers'
import { matchRows } from './matching'
import type { readKnown, ReadRequest } from './reading'

const FAILED = '导入失败'
const TOO_LARGE = '表格过大，无法导入'

/** In ms. */
const LONGEST_READING = 120_000

/**
 * Reading is put off until it is asked for, so a file with a wrong extension is turned away
 * unread.
 */
interface ChosenFile {
  name: string
  read(): Promise<Uint8Array>
}

async function askDesktop(): Promise<ChosenFile | undefined> {
  const title = '选择导入模板'
  const filters = [{ name: '文件', extensions: ['xls', 'xlsx'] }]
  const answer = await showFileDialog({
    type: 'open',
    options: { title, message: title, buttonLabel: '选择', properties: ['openFile'], filters },
  })
  const name = answer?.filePaths?.[0]
  return name ? { name, read: () => zuf.api.fs.readFile(name) } : undefined
}

const askBrowser = () =>
  new Promise<ChosenFile | undefined>((resolve) => {
    const input = document.createElement('input')
    Object.assign(input, { type: 'file', accept: '.xls, .xlsx' })
    // Without this the promise would stay open for good when the user closes the picker.
    input.addEventListener('cancel', () => resolve(undefined))
    input.addEventListener('change', (choice) => {
      const name = input.files?.[0]?.name
      resolve(name ? { name, read: () => zuf.api.excel.importExcel!(choice) } : undefined)
    })
    input.click()
  })

/** The page goes on meanwhile: a large sheet takes seconds. Nothing for one that is too large. */
function readOnThread(request: ReadRequest) {
  const thread = new Worker(new URL('./reader.ts', import.meta.url), { type: 'module' })
  // Asked for before the request is posted, lest a quick answer be missed.
  const answer = answerOfThread<ReturnType<typeof readKnown>>(thread)
  thread.postMessage(request)
  return within(LONGEST_READING, answer).finally(() => thread.terminate())
}

/** Finds each security once, in the code table: one that it does not know would have the whole list refused. */
async function lookUp(entries: Watched[]) {
  // Repeated securities fall together here. For 91, 92, 91 and 93 three keys are sent; if 92 and
  // 91 come back, the result is 91, 92, in the order of the sheet.
  const keys = new Map(entries.map((entry) => [identityOf(entry), keyOf(entry)]))
  const found = keys.size ? await zuf.api.fin.plate.getSecurityByHsCode([...keys.values()]) : []
  const known = new Map(found.map((security) => [identityOf(security), security]))
  return [...keys.keys()].flatMap((identity) => known.get(identity) ?? [])
}

export type ImportStep = 'reading' | 'saving'

async function importFile(
  file: ChosenFile,
  { report, holds, add }: Members,
  onStep: (step: ImportStep) => void,
) {
  onStep('reading')
  const bytes = await file.read()
  report('导入')
  const products = zuf.api.fin.cache.getAllProductList()
  const codes = new Set(products.map(({ prod_code }) => prod_code))
  const sheet = await readOnThread({ bytes, codes })
  if (!sheet) return showTip({ tip: TOO_LARGE })
  const entries = matchRows(sheet.known, products)
  const added = await lookUp(entries.filter((entry) => !holds(entry)))
  onStep('saving')
  // With nothing to add there is no save, but the counts are still shown. When add reports no
  // success, no tip follows.
  if (added.length && !(await add(added, FAILED))) return
  // Counts the rows that brought in nothing: unknown, repeated or already held ones alike.
  const failed = sheet.count - added.length
  showTip({ tip: `成功导入文件。${added.length}只导入成功/${failed}只导入失败。` })
}

/** Adds the securities of a workbook that the user chooses to the shown group, and says how it went. */
export async function importSecurities(members: Members, onStep: (step: ImportStep) => void) {
  try {
    const file = await (isWeb ? askBrowser() : askDesktop())
    if (!file) return
    // The filters of both pickers are only a help to the user, so the name is tested again.
    if (!/\.xlsx?$/i.test(file.name)) showTip({ tip: '系统仅支持.xls和.xlsx格式的文件' })
    else await importFile(file, members, onStep)
  } catch (error) {
    logFailure('An import failed', error)
    showTip({ tip: FAILED })
  }
}
