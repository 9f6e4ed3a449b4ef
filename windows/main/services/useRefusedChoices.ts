import { showMessageBox } from '@/components/common/dialogs/boxes'
import { reasonOf } from '@/components/common/export/saving'
import { useTopics } from '../topics/useTopics'

/** Says once that the disk does not take what the user chooses, and again only after it has taken it. */
export function useRefusedChoices() {
  let notice: { close: () => void } | undefined

  function tell(error: string) {
    if (error)
      notice ??= showMessageBox({
        message: `您的设置无法写入磁盘，关闭终端后将会丢失。${reasonOf(error)}`,
      })
    else {
      notice?.close()
      notice = undefined
    }
  }
  useTopics({ 'storage/refused': tell })
}
