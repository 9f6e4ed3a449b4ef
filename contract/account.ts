/** One function that the user may open. */
export interface FunctionData {
  id: number | string
  /** Selects a view or a special action: "10100" the quote detail, "2001" a web page. */
  functionCmd: string
  functionCode: string
  /** The address template of a web function, or the parameters of a view. */
  functionParam: string
  functionName: string
  functionDesc?: string
  functionHotKey?: string
  /** The highest wins among several home pages. */
  defaultRight?: number
  url?: string
  isThird?: boolean
  showSpin?: boolean
  /** 1: opens in a browser window of the web build. */
  flag?: number
}

/** A node of the menu trees: bar, group, entry. */
export interface MenuNode {
  id: number | string
  menuCnCaption: string
  menuEnCaption?: string
  menuCode?: string
  menuImage?: string
  menuBigImage?: string
  menus?: MenuNode[]
  functionId?: number | string
  function?: FunctionData
  /** Handed to the view that it opens. */
  params?: unknown
  recommend?: number
  recommendOrder?: number
  recommendStyle?: number | string
  hotTag?: unknown
  newTag?: unknown
  newScene?: number | string
}

export interface Authorities {
  menus: MenuNode[]
  functionDatas: FunctionData[]
  sceneMenus: MenuNode[]
  functionCodes4ContentRights?: string[]
}

export interface SessionUser {
  userId: string
  loginName: string
  userName: string
  mobile?: string
  email?: string
  customerManager?: { managerOrgName?: string }
  maskTips?: string
  [member: string]: unknown
}

/** What a successful sign-in hands out. */
export interface LoginResult {
  access_token: string
  refresh_token: string
  /** Seconds. */
  expires_in: number
  userInfo: SessionUser
  loginAppKey?: string
  /** Chooses the sign-in page's message. */
  code?: number
  authorities: Authorities
  [member: string]: unknown
}

/** The reply of every account call; `status` 200 is success. */
export interface AccountResponse<T = unknown> {
  status: number
  code?: number
  /** Shown to the user. */
  message?: string
  msg?: string
  data?: T
}

/** 200: signed in; 50005: the password must be changed first; 50011: the user's data must be completed first. */
export type LoginReply = AccountResponse<LoginResult>

/** The sign-in that applications of one account system share on Linux. */
export interface AuthState extends Partial<LoginReply> {
  loginStatus: 'logging_in' | 'logged_in'
  token?: string
  /** Milliseconds since 1970. */
  tokenExpiresAt?: number
  rsakey?: string | null
  app: string
  tokenType: string
  timestamp: number
}

export type LoginStatus = { isLoggedIn: false } | ({ isLoggedIn: true } & AuthState)
