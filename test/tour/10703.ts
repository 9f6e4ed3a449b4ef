import { inDialog } from '../support/hands'
import type { Stop } from './stop'

/** There is no index until the user builds one. */
export default {
  async fill({ page, view }) {
    const dialog = inDialog(page, '新建自定义指数')
    await page.locator(`${view} header button::-p-text(新建)`).click()
    await dialog.fill('指数名称', `巡览${Date.now()}`)
    await dialog.press('确定')
    await dialog.gone()
  },
} satisfies Stop
