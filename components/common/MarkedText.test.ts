// @vitest-environment happy-dom
import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { h } from 'vue'
import { MarkedText } from './MarkedText'

/**
 * innerHTML shows text escaped and elements as tags, which tells the two apart.
 */
const html = (text: string, marks: boolean) =>
  mount({ render: () => h('p', h(MarkedText, { text, marks })) }).element.innerHTML

// A tag with attributes stays text even if its name is allowed, and so does an end tag that closes
// nothing. A mark left open reaches to the end of the text.
test.each([
  ['成交额<br>(万元)\n元', true, '成交额<br>(万元)<br>元'],
  ['<b>涨<sub>1</sub></b>幅', true, '<b>涨<sub>1</sub></b>幅'],
  ['<b>涨</b>', false, '&lt;b&gt;涨&lt;/b&gt;'],
  [
    '<img src=x onerror=alert(1)><script>x</script>',
    true,
    '&lt;img src=x onerror=alert(1)&gt;&lt;script&gt;x&lt;/script&gt;',
  ],
  ['<b onclick="x">1</b>', true, '&lt;b onclick="x"&gt;1&lt;/b&gt;'],
  ['3 < 5 </b> > 2', true, '3 &lt; 5 &lt;/b&gt; &gt; 2'],
  ['<b>offen', true, '<b>offen</b>'],
])('%s', (text, marks, expected) => expect(html(text, marks)).toBe(expected))
