import type { Stop } from './stop'

const ALL_A_SHARES = '1101001'

/** The board lists nothing until it is given a sector. */
export default {
  fill: ({ page }) =>
    page.evaluate(
      (functionParam) =>
        zuf.api.platform.publish('vyr/main/tab/create', {
          code: '10200',
          params: { functionParam },
        }),
      ALL_A_SHARES,
    ),
} satisfies Stop
