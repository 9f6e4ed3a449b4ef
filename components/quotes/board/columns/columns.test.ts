// @vitest-environment happy-dom
import { createPinia, setActivePinia } from 'pinia'
import { effectScope, ref, shallowRef } from 'vue'
import { beforeEach, expect, it } from 'vitest'
import type { BoardColumn } from '../params'
import { columnsInSight } from './columnsInSight'
import { useColumnStyles } from './useColumnStyles'
import { useColumnWidths } from './useColumnWidths'

const columnsNamed = (...ids: string[]) =>
  ids.map((id): BoardColumn => ({ id, name: '', canSort: 0 }))

beforeEach(() => setActivePinia(createPinia()))

it('freezes columns only on a board that scrolls, and that has room for others', () => {
  const room = ref(0)
  const { styles } = useColumnStyles({
    columns: () => columnsNamed('index', 'prod_code', 'last_px', 'prod_name', 'open_px'),
    widths: () => [55, 80, 80, 120, 80],
    comparePrefix: () => undefined,
    prodNameWidth: () => undefined,
    frozen: () => 4,
    room: () => room.value,
    scrolled: () => 0,
  })
  const left = (width: number) => {
    room.value = width
    return styles.value.map((style) => style.left)
  }
  expect(left(334)).toEqual(Array(5).fill(undefined))
  expect(left(335)).toEqual(['0px', '55px', '135px', '215px', undefined])
  expect(left(415)).toEqual(Array(5).fill(undefined))
})

it('widens a column for its longest text, up to a limit, but never the one that the host measures', () => {
  const columns = shallowRef(columnsNamed('prod_name', 'industry'))
  const hostWidth = ref<number>()
  const { widths, fit } = effectScope().run(() =>
    useColumnWidths(
      () => columns.value,
      () => hostWidth.value,
    ),
  )!
  expect(widths.value).toEqual([120, 80])
  fit(1, '半导体设备制造业')
  const wide = widths.value[1]!
  fit(1, 'abcdefgh')
  expect([wide > 80 - 16, widths.value[1]]).toEqual([true, wide])
  fit(1, '长'.repeat(60))
  expect(widths.value[1]).toBe(200)
  hostWidth.value = 140
  fit(0, '长'.repeat(60))
  expect(widths.value[0]).toBe(140)
})

it('names the columns in sight, the frozen ones and some spare ones', () => {
  const widths = Array.from({ length: 20 }, () => 100)
  expect(columnsInSight(widths, 1, 1_000, 300)).toEqual([0, 1, 2, 8, 9, 10, 11, 12, 13, 14])
  expect(columnsInSight(widths, 0, 0, 10_000)).toHaveLength(20)
})
