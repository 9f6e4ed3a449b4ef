import { altKeyString, ctrlKeyString } from '@/app_shell/utils/systemKeyStrings'

/** What the main window and the views answer to. */
export const systemKeys = () =>
  Object.entries({
    成交明细: 'F1',
    分价表: 'F2',
    上证指数: 'F3',
    深证成指: 'F4',
    '切换分时 / K线': 'F5',
    自选股: 'F6',
    管理自选股: 'F7',
    切换K线周期: 'F8',
    深度资料: 'F9',
    所属板块: `${ctrlKeyString}+R`,
    多股同列: `${ctrlKeyString}+M`,
    '前复权 / 后复权': `${ctrlKeyString}+V / ${ctrlKeyString}+B`,
    '显示 / 隐藏主图指标': 'Tab',
    '自选股置顶 / 置底': 'Shift+Home / Shift+End',
    K线窗口个数: `${altKeyString}+1 ~ ${altKeyString}+6`,
    '上一只 / 下一只证券': 'PageUp / PageDown',
    '放大 / 缩小图表': '↑ / ↓',
    移动十字光标: '← / →',
    键盘精灵: '任意字母或数字',
  }).map(([effect, shortcut]) => ({ effect, shortcut }))
