/*
 * Drives the window list of a chart of bars through fillings, choices, closings and enlargement,
 * comparing the indicators in order and the selected position. Every test starts from one first
 * filling with prices and volume, and may change flags or the strip just before it.
 */
import { expect, test } from 'vitest'
import { IndexManager, Placed } from './indexManager'

function manager(count: number, setUp: (fresh: IndexManager) => void = () => {}) {
  const fresh = new IndexManager({ modify: true })
  fresh.getIndexControlData()
  // The strip and the open interest flag take effect only at a filling, so they have to be set
  // ahead of it.
  setUp(fresh)
  fresh.getSubWindowData(count, 'MA6', 'VOL')
  return fresh
}
const shown = ({ windows }: IndexManager) => windows.map(({ Index }) => Index).join(' ')

test('windows are filled in their order, and more of them keep the selection', () => {
  const own = manager(3)
  // A first filling selects the last window, here 2. Later ones aim for at least 2 and are cut to
  // the last window: 2 of four, 0 of one.
  expect([shown(own), own.selectedIndex]).toEqual(['MA6 VOL MACD', 2])
  own.getSubWindowData(4)
  expect([shown(own), own.selectedIndex]).toEqual(['MA6 VOL MACD KDJ', 2])
  own.getSubWindowData(1)
  expect([shown(own), own.selectedIndex]).toEqual(['MA6', 0])
})

test('futures have their open interest before any indicator', () => {
  const withInterest = (count: number) => manager(count, (own) => own.setShowCJLFrame(true))
  // The fixed windows are cut to the count, so with two the open interest drops out.
  expect(shown(withInterest(2))).toBe('MA6 VOL')
  expect(shown(withInterest(4))).toBe('MA6 VOL CJL2 MACD')
})

test('without a strip the windows come from all indicators, and end with them', () => {
  const own = manager(100, (fresh) => fresh.updateIndexControlData([]))
  expect(own.windows).toHaveLength(2 + own.getAlternativeIndexData().length)
  expect(new Set(own.windows.map(({ Index }) => Index)).size).toBe(own.windows.length)
})

test('an indicator chosen on a short chart gets a window of its own', () => {
  const prices = manager(1)
  // Three windows are needed here. The refill puts MACD at position 2 and selects it, then RSI
  // replaces it; the answer depends on whether the selection stood on the prices or below them.
  expect([prices.ifUpdateIndex('RSI'), shown(prices)]).toEqual([Placed.AfterMain, 'MA6 VOL RSI'])
  const volume = manager(2)
  expect([volume.ifUpdateIndex('RSI'), shown(volume)]).toEqual([Placed.AfterVolume, 'MA6 VOL RSI'])
  expect(volume.ifUpdateIndex('WR')).toBe(Placed.Nowhere)
})

test('the volume goes and comes back, also where it has never been shown', () => {
  const own = manager(3)
  own.setShowVolFrame(false)
  expect([shown(own), own.selectedIndex]).toEqual(['MA6 MACD', 1])
  own.setShowVolFrame(true)
  expect(shown(own)).toBe('MA6 VOL MACD')
  // The filling creates the volume window even while it is hidden, which is what the later call
  // inserts at position 1.
  const without = manager(2, (fresh) => fresh.setShowVolFrame(false))
  without.setShowVolFrame(true)
  expect(shown(without)).toBe('MA6 VOL MACD')
})

test('one indicator takes all room below the prices, and may be changed there', () => {
  const own = manager(4)
  own.setEnlarged(true, 3)
  own.updateEnlargedIndex('WR')
  expect(own.enlargedWindow.map(({ Index }) => Index)).toEqual(['MA6', 'WR'])
  // The enlarged pair holds the same window objects as the list, so the change from KDJ to WR
  // shows in both.
  expect(shown(own)).toBe('MA6 VOL MACD WR')
  own.setEnlarged(true, 0)
  expect(own.enlargedWindow).toEqual([])
})

test('the selection stays with its indicator while the volume goes and comes', () => {
  const own = manager(4)
  own.updateSelectedIndexByIndexType('MACD')
  for (const isShown of [false, true]) {
    own.setShowVolFrame(isShown)
    expect(own.selectedIndicator).toBe('MACD')
  }
  own.updateVolumeIndex('AMO')
  expect(shown(own)).toBe('MA6 AMO MACD KDJ')
})

test('an indicator that moves up into the place of a closed volume is not taken for it', () => {
  const own = manager(4)
  // Closing takes the volume out of the list, but the manager still holds its window, so the new
  // name reaches that one and not MACD, now at position 1.
  own.removeIndexTypeByIndex(1)
  own.updateVolumeIndex('AMO')
  expect(own.ifUpdateIndex('RSI')).toBe(Placed.Nowhere)
  // Hiding finds the volume missing from the list and forgets it, so showing has nothing to
  // insert.
  for (const isShown of [false, true]) {
    own.setShowVolFrame(isShown)
    expect(shown(own)).toBe('MA6 MACD KDJ')
  }
})
