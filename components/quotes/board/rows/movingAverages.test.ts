import { expect, it, vi } from 'vitest'

const getKline = vi.fn()
vi.mock('@/app_shell/zuf', () => ({ zuf: { api: { fin: { quote: { getKline } } } } }))
const { addMovingAverages } = await import('./movingAverages')

/** The history of a rate, the oldest close first. */
function history(key: string, ...closes: number[]) {
  const candle = { fields: ['min_time', 'close_px'], [key]: closes.map((close) => [0, close]) }
  getKline.mockResolvedValue({ data: { candle } })
}

async function meansFor(key: string, type: string) {
  const row = {}
  return [await addMovingAverages(row as never, key, type), row]
}

it('averages the latest closes, and all of them', async () => {
  history('R.MMCFES', 1, 2, 3, 4, 5, 6)
  expect(await meansFor('R.MMCFES', 'MMCFES.CBR')).toEqual([
    true,
    { five_day_mean_value: 4, four_month_mean_value: 3.5 },
  ])
  history('L.MMCFES', 3.5, 3.4, 3.3)
  const [, means] = await meansFor('L.MMCFES', 'MMCFES.CLRQ')
  expect(means).toEqual({ three_month_mean_value: expect.closeTo(3.4) })
})

it('changes nothing without a history, and asks for none that no cell needs', async () => {
  getKline.mockReset().mockRejectedValue(new Error('no answer'))
  expect(await meansFor('R.MMCFES', 'MMCFES.CBR')).toEqual([false, {}])
  expect(await meansFor('600000.XSHG', 'XSHG.ESA.M')).toEqual([false, {}])
  expect(getKline).toHaveBeenCalledOnce()
})
