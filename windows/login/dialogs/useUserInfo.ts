import { computed, ref } from 'vue'
import { parseRecord } from '@/contract/parseRecord'
import { zuf } from '@/app_shell/zuf'
import { showMessageBox } from '@/components/common/dialogs/boxes'
import { answerOf } from '@/components/common/form/answerOf'
import { useFormRows } from '@/components/common/form/useFormRows'
import { CHINA, OTHER_MARKET, userInfoRows } from './userInfoRows'

interface Place {
  code: string
  name: string
  /** The regions of a country. */
  province?: Place[]
}

/** The user's data as the account service holds them and as the form completes them. */
export function useUserInfo(loginName: string) {
  const form = useFormRows(userInfoRows)
  const { values, errors } = form
  const countries = ref<Place[]>([])
  const region = ref('')
  /** Which market it is when the list does not name it. */
  const otherMarket = ref('')

  const regions = computed(() =>
    values.countryOrRegion === CHINA
      ? (countries.value.find(({ code }) => code === CHINA)?.province ?? [])
      : [],
  )

  /** Without the list the rest of the form is as good as with it. */
  async function loadCountries() {
    const { isOk, data } = await answerOf(
      zuf.api.user.getConfigInfo({ loginName, configCode: 'countryConfig' }),
    )
    const list = parseRecord<Place[]>(isOk ? data : undefined)
    countries.value = Array.isArray(list) ? (list as Place[]) : []
  }

  async function load() {
    await loadCountries()
    const { isOk, message, data = {} } = await answerOf(zuf.api.user.getUserInfo())
    if (!isOk) return void showMessageBox({ message: `获取用户信息失败:${message}` })
    // What the user has entered meanwhile is newer.
    for (const { key, initial = '' } of userInfoRows)
      if (values[key] === initial) values[key] = String(data[key] || initial)
    otherMarket.value ||= String(data.mainFocusMarketName ?? '')
    splitPlace(values.countryOrRegion)
  }

  /** The service keeps one code, of a country or of a Chinese region. */
  function splitPlace(place: string) {
    if (countries.value.some(({ code }) => code === place)) return
    values.countryOrRegion = CHINA
    region.value ||= place
  }

  async function requestCode() {
    const row = userInfoRows.find(({ key }) => key === 'mobile')!
    if (!form.checkLeft(row)) return false
    const { isOk, message } = await answerOf(
      zuf.api.user.getCheckCode({ checkWay: '1', messageType: '6', mobile: values.mobile }),
    )
    errors.checkCode = isOk ? '' : message
    return isOk
  }

  const submit = () =>
    answerOf(
      zuf.api.user.modifyUserInfo({
        ...values,
        checkWay: '1',
        countryOrRegion:
          (values.countryOrRegion === CHINA && region.value) || values.countryOrRegion,
        ...(values.mainFocusMarketType === OTHER_MARKET && {
          mainFocusMarketName: otherMarket.value,
        }),
      }),
    )

  return { ...form, countries, region, regions, otherMarket, load, requestCode, submit }
}
