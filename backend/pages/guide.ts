/*
 * Builds the installation guide for the Excel plug-in once, when the module loads, so each request
 * gets the same string. The order of `steps` gives the numbers in the list, and two download
 * offers follow it.
 */
import { files } from '../files/catalog'
import { fileOffer } from './fileOffers'
import { leaveByEscape, page } from './frame'

const steps = [
  '关闭所有正在运行的 Excel 窗口。',
  '下载插件安装包，按提示完成安装。',
  '打开 Excel，在“文件 → 选项 → 加载项”中确认已勾选 Devuzud 插件。',
  '在功能区的 Devuzud 页签中点击“登录”，使用终端账号登录。',
]

export const guide = page(
  'Excel插件安装引导',
  `<h1>Excel 插件</h1><p>在表格中直接取用行情与财务数据，随市场实时更新。</p>
   <h2>安装步骤</h2><ol>${steps.map((step) => `<li>${step}</li>`).join('')}</ol>
   <h2>下载</h2><p class="row">${fileOffer(files.guide)}${fileOffer(files.shares)}</p>
   <h2>常见问题</h2>
   <p>功能区没有出现 Devuzud 页签？<br><small>请在“加载项 → 禁用项目”中重新启用插件，然后重启 Excel。</small></p>
   <p>单元格没有更新？<br><small>请确认终端已登录，且工作簿的计算方式为“自动”。</small></p>${leaveByEscape}`,
)
