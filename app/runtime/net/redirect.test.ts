/*
 * Checks redirects that start at an https address: a body that would be repeated over http is
 * refused, while requests that carry none go on.
 */
import { expect, it } from 'vitest'
import { followRedirect } from './redirect'

/**
 * Gives back a function, so that expect can call it itself and catch what it throws.
 */
const redirect = (method: string, status: number, location: string, body?: string) => () => {
  const request = { url: 'https://site.example/', method, headers: {}, body, timeout: 0 }
  return followRedirect(request, { status, location })
}

it.each([307, 308])('sends no body from https on to http (%i)', (status) => {
  expect(redirect('POST', status, 'http://site.example/', 'password')).toThrow('to http:')
  expect(redirect('POST', status, 'https://other.example/', 'password')()?.body).toBe('password')
})

it.each([
  ['GET', 307, undefined],
  ['POST', 302, 'password'],
])('follows from https to http without a body (%s, %i)', (method, status, body) => {
  const next = redirect(method, status, 'http://site.example/', body)()
  expect(next).toMatchObject({ url: 'http://site.example/', method: 'GET', body: undefined })
})
