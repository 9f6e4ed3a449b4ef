import { logFailure } from '@/app_shell/utils/logFailure'
import { notify, telling } from '@/components/common/dialogs/notices'

/**
 * Waits for a way to the in-depth material, which has to be looked up: on a silent line that takes long, and fails.
 * Answers whether there was one.
 */
export async function openingMaterial(opened: Promise<unknown>) {
  try {
    await telling('正在打开深度资料…', () => opened)
    return true
  } catch (error) {
    logFailure('The in-depth material could not be opened', error)
    notify({ message: '深度资料未能打开，请稍后重试。', duration: 5_000 })
    return false
  }
}
