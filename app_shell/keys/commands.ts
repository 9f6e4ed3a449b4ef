import { altKeyString, ctrlKeyString } from '../utils/systemKeyStrings'

type Row = [key: string, caption: string, reported?: 'selected' | object]

/**
 * Every key that does more than move through a list or a dialog, with its caption; those that do the same share one.
 * What it does, each view says by its name here. Its use is reported if there is a third member: with the selected
 * security, or with what stands there.
 */
const table = {
  deals: ['F1', '成交明细', 'selected'],
  distribution: ['F2', '价量分布', 'selected'],
  shanghai: ['F3', '上证指数', { stock_code: '000001.XSHG' }],
  shenzhen: ['F4', '深证成指', { stock_code: '399001.XSHE' }],
  quotes: ['F5', '切换分时 / K线', 'selected'],
  /** On the quote page. Elsewhere Enter belongs to what has the focus: a table opens its row. */
  chart: ['Enter', '切换分时 / K线'],
  watchList: ['F6', '自选股', {}],
  manageWatchLists: ['F7', '板块管理', {}],
  nextPeriod: ['F8', '切换K线周期', 'selected'],
  material: ['F9', '深度资料', 'selected'],
  sectors: ['Control+r', '所属板块', 'selected'],
  compare: ['Control+m', '多股同列', 'selected'],
  forwardRight: ['Control+v', '前复权 / 后复权'],
  backwardRight: ['Control+b', '前复权 / 后复权'],
  mainIndicators: ['Tab', '显示 / 隐藏主图指标'],
  toTop: ['Shift+Home', '自选股置顶 / 置底'],
  toBottom: ['Shift+End', '自选股置顶 / 置底'],
  remove: ['Delete', '删除自选股'],
  windowCount: ['Alt+1 ~ Alt+6', 'K线窗口个数'],
  previous: ['PageUp', '上一只 / 下一只证券'],
  next: ['PageDown', '上一只 / 下一只证券'],
  zoomIn: ['ArrowUp', '放大 / 缩小图表'],
  zoomOut: ['ArrowDown', '放大 / 缩小图表'],
  cursorLeft: ['ArrowLeft', '移动十字光标'],
  cursorRight: ['ArrowRight', '移动十字光标'],
  wizard: ['任意字母或数字', '键盘精灵'],
} satisfies Record<string, Row>

export type Command = keyof typeof table
const rows: Readonly<Record<Command, Row>> = table

/** What a view does for the commands that it knows. */
export type Answers<Answer = () => unknown> = Readonly<Partial<Record<Command, Answer>>>

type KeyPress = Pick<KeyboardEvent, 'key' | 'ctrlKey' | 'metaKey' | 'shiftKey'>

/** "Control+r" stands for Ctrl and Command. */
export function nameOfKey({ key, ctrlKey, metaKey, shiftKey }: KeyPress) {
  if ((ctrlKey || metaKey) && !shiftKey) return `Control+${key.toLowerCase()}`
  // These keys have another meaning with Shift.
  return shiftKey && /^(Home|End|Tab)$/.test(key) ? `Shift+${key}` : key
}

const commands = Object.keys(table) as Command[]
const byKey = new Map(commands.map((command) => [rows[command][0], command]))

export function answerTo<Answer>(press: KeyPress, answers: Answers<Answer>): Answer | undefined {
  const command = byKey.get(nameOfKey(press))
  return command && answers[command]
}

/** The digit pressed with Alt: each chart has its own use for it. */
export function digitWithAlt({ code, altKey, ctrlKey, metaKey, shiftKey }: KeyboardEvent) {
  const digit = /^Digit(\d)$/.exec(code)?.[1]
  return digit && altKey && (shiftKey || !(ctrlKey || metaKey)) ? Number(digit) : undefined
}

const spelled = (key: string, control: string) =>
  key.replace(/^Control\+(.)$/, (_, letter: string) => control + letter.toUpperCase())

/** What a usage record says of a key; nothing for one whose use is not reported. */
export function reportOfKey(key: string, stock_code: unknown) {
  const command = byKey.get(key)
  const reported = command && rows[command][2]
  // With Alt, each chart has its own use for the digits.
  const isSelected = reported === 'selected' || key.includes('Alt+')
  const details = isSelected ? { stock_code } : reported
  return details && { hotkey_type: spelled(key, 'Control + '), ...details }
}

const arrows: Readonly<Record<string, string>> = { Up: '↑', Down: '↓', Left: '←', Right: '→' }

/** The key as users read it. */
export const keyText = (command: Command) =>
  spelled(rows[command][0], `${ctrlKeyString}+`)
    .replaceAll('Alt', altKeyString)
    .replace(/^Arrow(.+)$/, (_, direction: string) => arrows[direction]!)

/** All captions, each with its keys. */
export function keyList() {
  const captions = new Set(commands.map((command) => rows[command][1]))
  return [...captions].map((caption) => {
    const alike = commands.filter((command) => rows[command][1] === caption)
    return { caption, keys: alike.map(keyText).join(' / ') }
  })
}
