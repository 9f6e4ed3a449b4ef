import { onScopeDispose, ref } from 'vue'
import { zuf } from '@/app_shell/zuf'

/** What was last published on a topic that says whether something is the case. */
export function useTopicFlag(topic: 'im/pushMessageStatus' | 'messageNotify/pushMessageStatus') {
  const { platform } = zuf.api
  const flag = ref(false)
  const slot = platform.subscribe(topic, (isSo) => void (flag.value = isSo))
  onScopeDispose(async () => platform.unSubscribe(topic, await slot))
  return flag
}
