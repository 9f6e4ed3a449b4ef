import { watch } from 'vue'
import { activeAlerts, alertResults, resultsLoad } from '@/app_shell/alerts/alertState'
import { zuf } from '@/app_shell/zuf'
import type { TriggeredAlert } from '@/contract/alerts'
import { Notify } from '@/dictionaries/alerts/conditions'
import { strikeOf } from '@/dictionaries/alerts/records'
import { keyOf } from '@/dictionaries/identity/securities'
import { useLiveQuotes } from '@/market_data/live/useLiveQuotes'
import { ownWindow } from '../../auxiliary/ownWindow'
import chime from './chime.wav'

/** Listens for the active alerts, and raises those that strike as their user has asked. */
export function useWarningNotice() {
  /** A new subscription is handed the last push of each code once more. */
  const raised = new Set<string>()
  // Loaded ahead: a browser loads none for a tab in the background.
  const sound = new Audio(chime)

  function noticesOf(push: TriggeredAlert) {
    const alert = activeAlerts.value.find(({ id }) => id === push.underlying)
    const strike = strikeOf(push)
    if (!alert || raised.has(strike)) return []
    raised.add(strike)
    return alert.warning_type
  }

  /** Alerts that strike together sound once, and cost one reload. */
  function raise(pushes: TriggeredAlert[]) {
    const notices = pushes.flatMap(noticesOf)
    if (!notices.length) return
    // Without a loudspeaker the rest of the notice still counts.
    if (notices.includes(Notify.Sound)) sound.play().catch(() => {})
    const isOpenWarning = notices.includes(Notify.PopUp)
    zuf.channel.publish('openWarning', { isOpenWarning, type: 2 })
    if (isOpenWarning) void ownWindow.moveTop()
  }

  useLiveQuotes<TriggeredAlert>(() => [...new Set(activeAlerts.value.map(keyOf))], {
    funcid: 'qsp_alert_subscribe',
    onQuotes: raise,
    onReturn: resultsLoad.reload,
  })

  // A strike whose push went down with the connection is found among the results. Those of the first load are old.
  let earlier: Set<string> | undefined
  watch(alertResults, (results) => {
    const old = (earlier ??= new Set(results.map(strikeOf)))
    raise(results.filter((result) => !result.read_flag && !old.has(strikeOf(result))))
  })
}
