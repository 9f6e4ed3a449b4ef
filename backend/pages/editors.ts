/*
 * Serves one page with two editors, for the scene menus and for the tiles of the home page, and
 * the route that keeps their choices. The script reads the user's record, ticks the boxes
 * accordingly, and on saving writes the record, tells the terminal to refresh and closes. Both
 * directions use the same route: a call with a value writes, one without it reads. The record
 * numbers are put into the script from the constants here, so page and route cannot drift apart.
 */
import { words } from '@/dictionaries/words'
import { accessTokenOf, type Guards } from '../account/guards'
import type { Sessions } from '../account/sessions'
import { text, type Call } from '../http/call'
import type { Route } from '../http/routes'
import type { QuoteSource } from '../quote/source'
import type { RecordStore } from '../records/store'
import { page } from './frame'
import { userCalls } from './userCalls'

const SCENE_MENUS = '271001'
const HOME_TILES = '271002'

/**
 * What a user sees who has never saved a choice.
 */
const usualTiles = words('000001.XSHG 399001.XSHE 399006.XSHE 000300.XSHG 000688.XSHG HSI.XHKG-I')
/**
 * Keys are separated by spaces. Each must exist in the market's universe, because the page takes
 * its name from there.
 */
const tileChoices: [group: string, keys: string][] = [
  [
    '沪深京指数',
    `000001.XSHG 399001.XSHE 399006.XSHE 000300.XSHG 000688.XSHG 000016.XSHG 000905.XSHG 899050.NEEQ`,
  ],
  ['海外指数', 'HSI.XHKG-I HZ5014.XHKG-I DJI.GL-AMER SPX.GL-AMER IXIC.GL-AMER'],
  [
    '股票',
    `600519.XSHG 600000.XSHG 601318.XSHG 600036.XSHG 000001.XSHE 000333.XSHE 300750.XSHE 00700.XHKG-M`,
  ],
  ['商品期货', 'AU888.XSGE CU888.XSGE RB888.XSGE SC888.XINE'],
]

/** The securities that a user's web home page shows as tiles. */
export function tilesOf(records: RecordStore, userId: string): string[] {
  // Only a missing record falls back to the usual tiles. A user who unticked everything has "[]"
  // stored, which is a text like any other, and gets no tiles.
  const [record] = records.list(userId, HOME_TILES)
  return record?.value ? (JSON.parse(record.value) as string[]) : usualTiles
}

const style = `<style>
  body { padding: 0 } main { max-width: none } form { display: flex; flex-direction: column; height: 100vh }
  #choices { flex: 1; padding: 0 24px 16px; overflow-y: auto }
  #choices h2 { margin: 16px 0 6px; font-size: 14px }
  #choices .tiles { grid-template-columns: repeat(auto-fill, minmax(180px, 1fr)); gap: 4px 12px }
  form > .row { padding: 10px 24px; border-top: 1px solid var(--line) } output { flex: 1; color: var(--red) }
</style>`

type TileGroup = [caption: string, tiles: [key: string, name: string][]]

/**
 * The save button stays disabled until the choices are there, so a failed loading cannot overwrite
 * a record with nothing. An empty list still counts as a value and is written as "[]", whereas a
 * missing value makes the call a read. Boxes hand back texts, so the menu ids are turned into
 * numbers again before saving; otherwise the next comparison with the ids of the menus would tick
 * none. With no menu ticked, showSceneMenu is false. The function passed by say only runs when a
 * promise fails, and writes its sentence beside the buttons.
 */
const script = (tileGroups: TileGroup[]) => `<script>
  const { platform } = zuf.api
  const form = document.forms[0]
  const make = (tag, members, ...children) => {
    const element = Object.assign(document.createElement(tag), members)
    element.append(...children)
    return element
  }
  /** Reads the user's record, or writes it. */
  const record = (pid, value) =>
    askAsUser('/web/custom-home/record', { pid, value: value && JSON.stringify(value) })

  const sceneEditor = {
    async groups() {
      const { sceneMenuIds = [] } = (await record('${SCENE_MENUS}')) ?? {}
      const bars = (await signedIn()).authorities.sceneMenus.filter((bar) => bar.menuEnCaption !== 'Tool')
      const choiceOf = ({ id, menuCnCaption }) => [id, menuCnCaption, sceneMenuIds.includes(id)]
      return bars.map((bar) => [bar.menuCnCaption, bar.menus.flatMap((group) => group.menus).map(choiceOf)])
    },
    hint: '不勾选任何功能时显示全部菜单',
    async save(ids) {
      await record('${SCENE_MENUS}', { showSceneMenu: ids.length > 0, sceneMenuIds: ids.map(Number) })
      await platform.refreshMenu()
    },
    close: () => platform.closeWindow(),
  }

  const homeEditor = {
    async groups() {
      const chosen = await record('${HOME_TILES}')
      const choiceOf = ([key, name]) => [key, name, chosen.includes(key)]
      return ${JSON.stringify(tileGroups)}.map(([caption, tiles]) => [caption, tiles.map(choiceOf)])
    },
    hint: '勾选的行情显示在首页顶部',
    async save(keys) {
      await record('${HOME_TILES}', keys)
      await platform.forceRefreshHomeTab()
    },
    close: () => parent.postMessage({ type: 'zuf-html-dialog-close' }, '*'),
  }

  const editor = location.hash.includes('scene-menu') ? sceneEditor : homeEditor
  const say = (sentence) => () => (form.failure.value = sentence)
  const choice = ([value, name, checked]) =>
    make('label', {}, make('input', { type: 'checkbox', name: 'chosen', value, checked }), ' ' + name)

  document.getElementById('hint').append(editor.hint)
  editor.groups().then((groups) => {
    for (const [caption, choices] of groups)
      document.getElementById('choices').append(
        make('h2', {}, caption), make('div', { className: 'tiles' }, ...choices.map(choice)))
    form.save.disabled = false
  }, say('设置未能加载'))
  form.cancel.onclick = editor.close
  // Once the user has clicked in here, the dialog around this page hears no key.
  onkeydown = ({ key }) => void (key === 'Escape' && editor.close())
  form.onsubmit = (event) => {
    event.preventDefault()
    editor.save(new FormData(form).getAll('chosen')).then(editor.close, say('保存失败，请重试'))
  }
</script>`

/** Both editors; the part of the address behind "#" says which. */
export function editors({ market }: QuoteSource) {
  // Looked up when the page is built: a key that the universe does not know would throw here
  // rather than leave a gap.
  const tileGroups = tileChoices.map(([caption, keys]): TileGroup => [
    caption,
    words(keys).map((key) => [key, market.universe.find(key)!.name]),
  ])
  return page(
    '自定义',
    `${style}<form><div id="choices"></div><div class="row"><small id="hint"></small><output name="failure"></output>
       <button type="button" name="cancel">取消</button><button name="save" class="primary" disabled>保存</button>
     </div></form>${userCalls}${script(tileGroups)}`,
  )
}

/** Where the editors keep what the signed-in user has chosen. */
export function editorRoute(records: RecordStore, guards: Guards, sessions: Sessions): Route {
  function answer(call: Call) {
    const { userId } = sessions.find(accessTokenOf(call))!
    const [pid, value] = [text(call.params, 'pid'), text(call.params, 'value')]
    // The store holds other records of the user too, such as the chat's messages, so only the two
    // numbers of the editors are let through.
    if (pid !== SCENE_MENUS && pid !== HOME_TILES) return { code: 404, message: 'no such record' }
    const [record] = records.list(userId, pid)
    if (!value) {
      // Tiles are answered as a list even before anything was saved, and the script counts on
      // that. For menus an absent record gives null, which the script replaces by an empty object.
      const data: unknown =
        pid === HOME_TILES ? tilesOf(records, userId) : JSON.parse(record?.value || 'null')
      return { code: 200, data }
    }
    // Updating keeps one record for each user and number; readers look at the first one only, so a
    // second would go unseen.
    if (record) records.update(userId, pid, record.id, { value })
    else records.add(userId, pid, { value })
    return { code: 200 }
  }
  return { path: '/web/custom-home/record', guard: guards.bearer, answer }
}
