/*
 * Builds the form state from which new alerts for one security are saved. A watch on the
 * security's key refills the lines on offer; the user ticks lines and types thresholds, which are
 * checked as they are typed. Confirming checks again, cuts the ticked lines to the room that is
 * left and saves the rest side by side. Each line carries its own fault and outcome, so a second
 * confirm takes up what the first left unsaved.
 */
import { computed, reactive, ref, shallowReactive, watch } from 'vue'
import { limitMessage, roomForAlerts } from '@/app_shell/alerts/alertState'
import { warningService } from '@/app_shell/records/priceAlerts'
import { showMessageBox } from '@/components/common/dialogs/boxes'
import type { StockCodeKey } from '@/contract/security'
import { getreasonOptsList } from '@/dictionaries/alerts/categories'
import { Notify, type WarningCondition, warningDayChoices } from '@/dictionaries/alerts/conditions'
import { buildRecord } from '@/dictionaries/alerts/records'
import {
  faultWhileTyping,
  type Standing,
  type ThresholdFault,
  thresholdFault,
  thresholdMessages,
} from '@/dictionaries/alerts/thresholds'
import { keyOf } from '@/dictionaries/identity/securities'
import { dayInAMonth } from './days'

/** A condition on offer, with what the user has made of it. */
export interface ConditionLine {
  /**
   * Compared by identity when lines are carried over to another security.
   */
  condition: WarningCondition
  threshold: string
  fault?: ThresholdFault
  /** How the condition's last save ended, or that the limit kept it out. */
  outcome?: 'saved' | 'failed' | 'overLimit'
}

/**
 * A condition counted in days starts with the first choice on offer; the others start empty.
 */
const firstThreshold = ({ input }: WarningCondition) =>
  input === 'days' ? String(warningDayChoices[0]) : ''

/** New alerts for one security: each ticked condition becomes one. */
export function useAddForm(security: () => StockCodeKey | undefined, standing: () => Standing) {
  const lines = shallowReactive<ConditionLine[]>([])
  /** In the order of their ticking, which decides at the limit. */
  const ticked = shallowReactive(new Set<ConditionLine>())
  const notices = ref<number[]>([Notify.PopUp])
  const endTime = ref(dayInAMonth())
  // Set by confirm, and each cleared once the user supplies what was lacking: a security in offer,
  // a condition in tick, a notice in the watch below.
  const lacks = reactive({ security: false, condition: false, notice: false })
  const isSaving = ref(false)

  /** What is given while a chosen security is still to come is meant for that one. */
  let isAhead = false

  // Fills the lines anew for the current security. Lines made while one was awaited are kept if
  // their condition is still offered; otherwise every line starts fresh and its tick is dropped.
  function offer() {
    const given = isAhead ? [...lines] : []
    isAhead = false
    const offered = getreasonOptsList(security()).map(
      (condition) =>
        given.find((line) => line.condition === condition) ??
        shallowReactive<ConditionLine>({ condition, threshold: firstThreshold(condition) }),
    )
    lines.splice(0, Infinity, ...offered)
    for (const line of ticked) if (!offered.includes(line)) ticked.delete(line)
    lacks.security = false
  }
  // Watches the key and not the object, so another object for the same security leaves the typed
  // lines alone.
  watch(() => security() && keyOf(security()!), offer, { immediate: true })
  // Runs when the array is replaced; a change inside the same array would not trigger it.
  watch(notices, () => (lacks.notice = false))

  /** What is typed would join a threshold that still stands there for the one before. */
  function awaitSecurity() {
    // The flag must be down for this offer, or the old lines would be kept, and up afterwards, so
    // that the next offer keeps what is typed from now on.
    isAhead = false
    offer()
    isAhead = true
  }

  const error = computed(() => {
    // The order of the messages decides which fault is told when lines have different ones. Any
    // fault goes before a failed save.
    const told = Object.entries(thresholdMessages).find(([kind]) =>
      lines.some(({ fault }) => fault === kind),
    )
    const hasFailed = lines.some(({ outcome }) => outcome === 'failed')
    return told?.[1] ?? (hasFailed ? '添加失败，请稍后重试' : '')
  })

  function check(line: ConditionLine) {
    if (security()) line.fault = faultWhileTyping(line.condition, line.threshold, standing())
  }

  function tick(line: ConditionLine, isOn: boolean) {
    if (isOn) {
      ticked.add(line)
      lacks.condition = false
      check(line)
    } else {
      ticked.delete(line)
      // An unticked line must not keep the error text alive.
      line.fault = line.outcome = undefined
    }
  }

  async function save(line: ConditionLine, picked: StockCodeKey) {
    const terms = { notices: notices.value, end_time: endTime.value }
    const record = buildRecord(picked, line.condition, line.threshold, terms)
    line.outcome = (await warningService.addWarning(record)) ? 'saved' : 'failed'
  }

  /** Answers whether all that the limit lets through is saved. */
  async function confirm() {
    const picked = security()
    lacks.security = !picked
    if (!picked || isSaving.value) return false
    lacks.condition = !ticked.size
    if (lacks.condition) return false

    // Saved lines stay ticked but are left out, so a retry does not add them twice.
    const open = [...ticked].filter(({ outcome }) => outcome !== 'saved')
    // Cuts off the end of the list: with room for 2 and 5 open lines, the first 2 ticked stay in
    // open and 3 are over the limit.
    const overLimit = open.splice(roomForAlerts())
    for (const line of overLimit) line.outcome = 'overLimit'
    const countSaved = () => [...ticked].filter(({ outcome }) => outcome === 'saved').length
    if (!open.length && !countSaved()) {
      showMessageBox({ message: limitMessage })
      return false
    }

    for (const line of open) {
      // There is room for this line now, so its mark from an earlier try goes.
      if (line.outcome === 'overLimit') line.outcome = undefined
      line.fault = thresholdFault(line.condition, line.threshold, standing())
    }
    lacks.notice = !notices.value.length
    if (lacks.notice) return false

    isSaving.value = true
    // Lines without a fault are saved even if others have one. The faulty ones stay unsaved, which
    // makes the next check answer false.
    await Promise.all(open.filter(({ fault }) => !fault).map((line) => save(line, picked)))
    isSaving.value = false
    if (open.some(({ outcome }) => outcome !== 'saved')) return false
    if (overLimit.length)
      showMessageBox({ message: `添加预警已达到上限，成功添加${countSaved()}个` })
    return true
  }

  const state = { lines, ticked, notices, endTime, lacks, error, isSaving }
  return reactive({ ...state, awaitSecurity, check, tick, confirm })
}
