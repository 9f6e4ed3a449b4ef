/*
 * Keeps the playback speed in a stored setting, where a new choice replaces the whole object
 * instead of changing it in place.
 */
import { computed } from 'vue'
import { useStored } from '@/app_shell/storage/useStored'

export const rates = [1, 3, 5, 10, 20, 30, 60]

/** The speed that the user chose last. */
export function useRate() {
  const setting = useStored(
    'playBackSetting',
    { rate: 5 },
    { accepts: ({ rate }) => rates.includes(rate) },
  )
  return computed({
    get: () => setting.value.rate,
    set: (rate) => (setting.value = { ...setting.value, rate }),
  })
}
