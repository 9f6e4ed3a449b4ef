/*
 * Checks that prepare turns a bare path into the address of its index.html and leaves one with a
 * scheme alone.
 */
import { expect, it } from 'vitest'
import { prepare } from './start'

it('takes a path without a scheme for a folder of the application', () => {
  expect(prepare({ id: 'a', path: 'pages/demo' }, '/app').path).toBe(
    'file:///app/pages/demo/index.html',
  )
  expect(prepare({ id: 'a', path: 'zuf://dist/index#/main' }, '/app').path).toBe(
    'zuf://dist/index#/main',
  )
})
