import { expect, it } from 'vitest'
import { asSavedFile } from './frameHeaders'

it.each([
  [undefined, 'attachment;'],
  ['inline', 'attachment;'],
  ['inline; filename="a.pdf"', 'attachment; filename="a.pdf"'],
  ['filename=a.pdf', 'attachment;filename=a.pdf'],
])('has a PDF saved under the name that its server gives: %s', (given, value) => {
  const type = { name: 'content-type', value: 'application/pdf' }
  const headers = given ? [type, { name: 'content-disposition', value: given }] : [type]
  expect(asSavedFile(headers)).toEqual([type, { name: 'Content-Disposition', value }])
})
