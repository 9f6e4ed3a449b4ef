import { onScopeDispose, ref, watch } from 'vue'
import { useCommonStore } from '@/app_shell/store/common'
import { showConfirmBox, showMessageBox } from '@/components/common/dialogs/boxes'
import { missingParts, startMarketData } from '@/market_data/startup'

/** The longest that the window stays covered: what still loads then goes on behind the tabs. */
const PATIENCE = 20_000

/** Loads what all views need. The tabs appear whatever becomes of it. */
export function useStart() {
  const common = useCommonStore()
  /** Stays true while the user tries again: the tabs are in use by then. */
  const isReady = ref(false)
  watch(
    () => common.loadingStatus,
    (status) => (isReady.value ||= status === 3),
  )

  /** Quotes can be subscribed. */
  const hasQuotes = ref(false)

  let patience: ReturnType<typeof setTimeout>
  // Question and notice stand no longer than they are true: they would cover tabs that have long been full.
  let question: { close: () => void } | undefined
  let slowNotice: { close: () => void } | undefined
  /** A browser's page goes back to the sign-in, whatever still loads. */
  let isLeft = false

  function goOn() {
    common.changeLoadingStatus(3)
    slowNotice = showMessageBox({ message: '行情服务响应缓慢，部分内容可能稍后才能显示。' })
  }

  async function start() {
    clearTimeout(patience)
    patience = setTimeout(goOn, PATIENCE)
    await startMarketData(offerRetry, () => (hasQuotes.value = true))
    clearTimeout(patience)
    slowNotice?.close()
  }

  function offerRetry(missing: string[]) {
    if (isLeft) return
    question?.close()
    question = showConfirmBox({
      title: '提示',
      message: `${missing.join('、')}未能加载，部分内容可能无法显示。是否重试？`,
      onOk: () => void start(),
    })
  }

  watch(
    () => missingParts().length > 0,
    (isLacking) => isLacking || question?.close(),
  )
  void start()
  onScopeDispose(() => {
    isLeft = true
    clearTimeout(patience)
    question?.close()
    slowNotice?.close()
  })
  return { isReady, hasQuotes }
}
