import { boardKinds, type BoardKind } from './bonds'

export interface BoardTab {
  name: string
  kind: BoardKind
  /** An information mark, with its tooltip. */
  showIcon?: boolean
  title?: string
}

export interface ScreenDescription {
  code: string
  isCFETS: boolean
  /** From top to bottom, each with the lists that it can show. */
  boards: BoardTab[][]
  /** What the names of the screen's usage events begin with. */
  prefix: string
}

const tabOf = (kind: BoardKind): BoardTab => ({ name: boardKinds[kind].name, kind })

export const exchangeScreen: ScreenDescription = {
  code: '10210',
  isCFETS: false,
  boards: [[tabOf('exchangeBond')]],
  prefix: 'exchange_bond',
}

export const interbankScreen: ScreenDescription = {
  code: '10211',
  isCFETS: true,
  boards: [
    [
      { ...tabOf('BONDCFES.BCLR'), showIcon: true, title: '此数据为延迟15分钟的1分钟快照数据' },
      tabOf('BONDCFES.FBCR'),
    ],
    [tabOf('BONDCFES.FBR')],
  ],
  prefix: 'cfetsbond',
}
