/*
 * Runs `listMainSites` against three configured hosts and checks which ids come back and in what
 * order, with a stubbed `location` standing for the browser.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { localSettings, type SiteSettings } from '@/contract/settings'
import { listMainSites } from './sites'

const site = (host: string): SiteSettings => ({ protocol: 'https', host, port: 443 })
const settings = {
  ...localSettings,
  sites: { 2: site('home.example'), 4: site('north.example'), 5: site('shanghai.example') },
}

afterEach(() => vi.unstubAllGlobals())

// Site 3 has no host in these settings, so the test environment takes its address from the local
// back end. The order 3, 4, 5, 2 is that of the rows, not of the numbers.
test.each([
  ['the desktop', undefined, false, ['4']],
  ['a test environment', undefined, true, ['3', '4', '5', '2']],
  ['a page from Shanghai', 'https://shanghai.example/', false, ['4', '5']],
  ['a page from elsewhere', 'https://north.example/', false, ['4']],
  ['an unencrypted page', 'http://shanghai.example/', false, ['4']],
])('%s offers its main sites', async (_, address, isTest, ids) => {
  if (address) vi.stubGlobal('location', new URL(address))
  const sites = await listMainSites(settings, isTest, async () => site('127.0.0.1'))
  expect(sites.map((each) => each['@Id'])).toEqual(ids)
})
