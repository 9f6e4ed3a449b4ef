/*
 * Builds the user agreement and the privacy policy once, as whole pages, from pairs of heading and
 * text.
 */
import { page } from './frame'

type Section = readonly [heading: string, text: string]

/**
 * Numbers follow the position, starting at 1, so a section put in between renumbers those after
 * it. Headings and texts are inserted as HTML, without escaping.
 */
const sectionsOf = (sections: readonly Section[]) =>
  sections
    .map(([heading, text], index) => `<h2>${index + 1}. ${heading}</h2><p>${text}</p>`)
    .join('')

export const agreement = page(
  '用户协议',
  `<h1>用户协议</h1>${sectionsOf([
    [
      '服务内容',
      '本终端向您提供行情、图表、资讯与分析工具。行情数据来自本地模拟市场，仅供演示与测试。',
    ],
    ['账号使用', '账号仅限本人使用。同一账号在其他设备登录后，原设备将自动退出。'],
    ['风险提示', '本终端展示的内容不构成任何投资建议，据此操作风险自负。'],
    ['协议变更', '协议更新后将在登录页提示，继续使用即视为接受更新后的内容。'],
  ])}`,
)

export const policy = page(
  '隐私政策',
  `<h1>隐私政策</h1>${sectionsOf([
    ['我们收集的信息', '登录名、联系方式以及您保存在终端中的自选股、版面和预警设置。'],
    ['信息的使用', '上述信息仅用于登录验证和在您的设备之间同步设置。'],
    ['信息的保存', '设置保存在用户记录服务中，您可以随时删除。密码仅以加密形式传输。'],
    ['联系我们', '如有疑问，请联系您的客户经理。'],
  ])}`,
)
