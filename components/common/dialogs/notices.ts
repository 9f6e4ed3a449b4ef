import { ElMessage } from 'element-plus'
import 'element-plus/theme-chalk/el-message.css'

/**
 * Shows a message on the tickers at the window's foot, where it covers neither tabs and tools nor the newest row.
 * Outside of the page's root it would not know the skin.
 */
export const notify = (options: { message: string; type?: 'success'; duration: number }) =>
  ElMessage({ ...options, placement: 'bottom', offset: 4, plain: true, appendTo: '#app' })

/** What takes no longer needs no word, in ms. */
const GLANCE = 300

/** What is being said, and for how many. */
const told = new Map<string, { listeners: number; notice: ReturnType<typeof notify> }>()

/** Whatever waits for the same thing at once shares a notice. Answers what ends it. */
function tell(message: string) {
  const shared = told.get(message) ?? { listeners: 0, notice: notify({ message, duration: 0 }) }
  shared.listeners += 1
  told.set(message, shared)
  return () => {
    shared.listeners -= 1
    if (shared.listeners) return
    told.delete(message)
    shared.notice.close()
  }
}

/** Says what the user waits for, until it has ended. */
export async function telling<T>(
  message: string,
  run: () => Promise<T>,
  glance = GLANCE,
): Promise<T> {
  let end: (() => void) | undefined
  const timer = setTimeout(() => (end = tell(message)), glance)
  try {
    return await run()
  } finally {
    clearTimeout(timer)
    end?.()
  }
}
