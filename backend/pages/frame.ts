/**
 * Builds the HTML document that the pages have in common: colours as variables, basic styles, and
 * a script that follows the terminal. A caller passes its body as finished markup, which is put in
 * as it stands; only the title is escaped, so text from elsewhere has to go through escape first.
 * The class on the root element picks light or dark at the start, and nativeActions changes it
 * later, along with the font size and the colour of rising prices. With that set to green, the
 * styles swap the colours of up and down.
 */
const escapes: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;' }

/**
 * One pass over the text, so the ampersand of an entity just written is not escaped again. Single
 * quotes stay as they are: an attribute that takes the result must stand in double quotes, while
 * script inside it may go on using single ones, as the download buttons do.
 */
export const escape = (text: string) => text.replace(/[&<>"]/g, (character) => escapes[character]!)

/** A page in the colours of the terminal's skins; the address says which one, and the terminal tells of changes. */
export const page = (title: string, body: string, isDark = false) => `<!doctype html>
<html lang="zh" class="${isDark ? 'dark' : 'light'}">
<meta charset="utf-8">
<title>${escape(title)}</title>
<style>
  html { --back: #fff; --front: #1f2933; --faint: #5a6675; --line: #dde2e8; --accent: #1d64d0;
         --red: #e03131; --green: #2b8a3e }
  html.dark { color-scheme: dark; --back: #0e1726; --front: #d8e0ec; --faint: #93a3ba; --line: #263851; --accent: #4c94f5;
              --red: #ff5b5f; --green: #25c281 }
  body { margin: 0; padding: 24px 32px; background: var(--back); color: var(--front);
         font: 14px/1.7 "PingFang SC", "Microsoft YaHei", "Noto Sans CJK SC", sans-serif }
  main { max-width: 960px; margin: 0 auto }
  h1 { font-size: 1.6em } h2 { margin-top: 28px; font-size: 1.15em }
  table { border-collapse: collapse; width: 100% }
  th, td { text-align: right; padding: 6px 10px; border-bottom: 1px solid var(--line) }
  th:first-child, td:first-child { text-align: left }
  a { color: var(--accent) } small { color: var(--faint) }
  .up, [data-rise="green"] .down { color: var(--red) } .down, [data-rise="green"] .up { color: var(--green) }
  .tiles { display: grid; grid-template-columns: repeat(auto-fill, minmax(140px, 1fr)); gap: 12px }
  .tile { padding: 12px 14px; overflow: hidden; border: 1px solid var(--line); border-radius: 6px;
          text-overflow: ellipsis; white-space: nowrap }
  .row { display: flex; align-items: center; gap: 12px }
  button, input, textarea { box-sizing: border-box; color: inherit; font: inherit; accent-color: var(--accent) }
  button, input[size], textarea { padding: 3px 14px; border: 1px solid var(--line); border-radius: 3px; background: none }
  button { cursor: pointer } .primary { border-color: var(--accent); background: var(--accent); color: #fff }
  textarea { display: block; width: 100%; resize: none }
  :is(input[size], textarea):focus { border-color: var(--accent); outline: 0 }
  .tile b { display: block; font-size: 1.35em }
</style>
<script>
  // In a browser nothing runs before a page's own code: one of the terminal's origin takes its calls from there.
  try { window.zuf ??= parent.zuf } catch {}
  window.nativeActions = (action, value) => {
    if (action === 'themeType') document.documentElement.className = /dark|black/i.test(value) ? 'dark' : 'light'
    if (action === 'fontSize') document.body.style.fontSize = value + 'px'
    if (action === 'riseColor') document.documentElement.dataset.rise = value
  }
</script>
<main>${body}</main>
</html>`

/** Lets Escape close the dialog around a page: once the user has clicked into that, the dialog hears no key. */
export const leaveByEscape = `<script>
  onkeydown = ({ key, isComposing }) => {
    if (key === 'Escape' && !isComposing) parent.postMessage({ type: 'zuf-html-dialog-close' }, '*')
  }
</script>`
