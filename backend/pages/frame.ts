const escapes: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;' }

export const escape = (text: string) => text.replace(/[&<>"]/g, (character) => escapes[character]!)

/** A page in the colours of the terminal's skins; the address says which one, and the terminal tells of changes. */
export const page = (title: string, body: string, isDark = false) => `<!doctype html>
<html lang="zh" class="${isDark ? 'dark' : 'light'}">
<meta charset="utf-8">
<title>${escape(title)}</title>
<style>
  html { --back: #fff; --front: #1f2430; --faint: #6b7280; --line: #e4e7ed; --accent: #2f6bff }
  html.dark { color-scheme: dark; --back: #14171f; --front: #d7dbe4; --faint: #8b93a5; --line: #2a2f3c; --accent: #5b8cff }
  body { margin: 0; padding: 24px 32px; background: var(--back); color: var(--front);
         font: 14px/1.7 "PingFang SC", "Microsoft YaHei", "Noto Sans CJK SC", sans-serif }
  main { max-width: 960px; margin: 0 auto }
  h1 { font-size: 22px } h2 { font-size: 16px; margin-top: 28px }
  table { border-collapse: collapse; width: 100% }
  th, td { text-align: right; padding: 6px 10px; border-bottom: 1px solid var(--line) }
  th:first-child, td:first-child { text-align: left }
  a { color: var(--accent) } small { color: var(--faint) }
  .up { color: #e03131 } .down { color: #2b8a3e }
  [data-rise="green"] .up { color: #2b8a3e } [data-rise="green"] .down { color: #e03131 }
  .tiles { display: grid; grid-template-columns: repeat(auto-fill, minmax(160px, 1fr)); gap: 12px }
  .tile { border: 1px solid var(--line); border-radius: 6px; padding: 12px 14px }
  .row { display: flex; align-items: center; gap: 12px }
  button, input, textarea { box-sizing: border-box; color: inherit; font: inherit; accent-color: var(--accent) }
  button, input[size], textarea { padding: 3px 14px; border: 1px solid var(--line); border-radius: 3px; background: none }
  button { cursor: pointer } .primary { border-color: var(--accent); background: var(--accent); color: #fff }
  textarea { display: block; width: 100%; resize: none }
  .tile b { display: block; font-size: 20px }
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

/** For a page in a dialog: once the user has clicked into it, the dialog hears no key. */
export const leaveByEscape = `<script>
  onkeydown = ({ key, isComposing }) => {
    if (key === 'Escape' && !isComposing) parent.postMessage({ type: 'zuf-html-dialog-close' }, '*')
  }
</script>`
