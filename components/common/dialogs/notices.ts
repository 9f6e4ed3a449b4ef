import { ElMessage } from 'element-plus'
import 'element-plus/theme-chalk/el-message.css'

/**
 * Stands on the tickers at the window's foot, where it covers neither tabs and tools nor the newest row. Outside of the
 * page's root it would not know the skin.
 */
export const notify = (options: { message: string; type?: 'success'; duration: number }) =>
  ElMessage({ ...options, placement: 'bottom', offset: 4, plain: true, appendTo: '#app' })

/** What takes no longer needs no word, in ms. */
const GLANCE = 300

/** Says what the user waits for, until it has ended. */
export async function telling<T>(message: string, run: () => Promise<T>): Promise<T> {
  let notice: ReturnType<typeof notify> | undefined
  const timer = setTimeout(() => {
    notice = notify({ message, duration: 0 })
  }, GLANCE)
  try {
    return await run()
  } finally {
    clearTimeout(timer)
    notice?.close()
  }
}
