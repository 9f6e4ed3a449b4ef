/*
 * Carries out what a page asks for by the name of a channel. The name picks a handler from a
 * table; some handlers act and return nothing, others return an object that is to be sent back as
 * the reply.
 */
import { fromJsonText } from '@/contract/kinds'
import { zuf } from '@/app_shell/zuf'
import { isHomeFunctionCode } from '../menus/model/homeTab'
import { openTab } from '../tabs'

export interface ChannelMessage {
  channel?: string
  target?: string
  params?: unknown
  uuid?: unknown
}

/** The home page of the customer edition. */
const CUSTOMER_HOME = 'HOMEWPX001'

/**
 * In the customer edition a menu whose RecommendStyle is false is left out, while one without that
 * field stays. In other editions all chosen menus are given.
 */
async function chosenMenus() {
  const isWpx = await isHomeFunctionCode(CUSTOMER_HOME)
  return fromJsonText(zuf.api.favorite.getChosenMenu()).filter(
    ({ RecommendStyle }) => !isWpx || (RecommendStyle ?? true),
  )
}

/** By channel: what is done, and the reply if there is one. */
const channels: Record<
  string,
  (message: ChannelMessage) => Promise<object | void> | object | void
> = {
  newTab({ target, params }) {
    // Pages of the own origin read their skin there.
    for (const key of ['themeType', 'theme']) localStorage.setItem(key, 'white')
    openTab({ isThird: true, url: target, title: params as string })
  },
  loginJson: async ({ channel, uuid }) => ({
    uuid,
    channel,
    params: await zuf.api.user.userInfo(),
  }),
  excuteFunctionByCode({ params }) {
    const { topic, options } = (params ?? {}) as { topic: string; options: unknown }
    zuf.api.platform.executeFunctionByCode(topic, options)
  },
  // The reply goes under another channel name than the request, and the list travels as JSON text.
  queryChosenMenu: async () => ({
    channel: 'getChosenMenu',
    menuList: JSON.stringify(await chosenMenus()),
  }),
  getAllTabsMeta: async ({ channel, uuid }) => ({
    channel,
    uuid,
    metas: await zuf.api.platform.getAllTabsMeta(),
  }),
}

export function answerChannel(message: ChannelMessage) {
  const { channel = '' } = message
  // Looks at own members alone: a channel called toString would otherwise find an inherited
  // function. An unknown or absent channel gives undefined, so nothing is replied.
  return Object.hasOwn(channels, channel) ? channels[channel]!(message) : undefined
}
