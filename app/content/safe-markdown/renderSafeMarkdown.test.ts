import { expect, test } from 'vitest'
import { renderSafeMarkdown } from './renderSafeMarkdown'

const anchor = 'target="_blank" rel="noopener noreferrer nofollow ugc"'

test.each([
  ['<script>alert("*x*")</script>', '&lt;script&gt;alert(&quot;*x*&quot;)&lt;/script&gt;'],
  ["a <b title='x'>b</b>", '<p>a &lt;b title=&#39;x&#39;&gt;b&lt;/b&gt;</p>\n'],
  ['[**x**](javascript:alert(1))', '<p><strong>x</strong></p>\n'],
  ['[x](<java\tscript:alert(1)>)', '<p>x</p>\n'],
  ['[x](data:text/html,hi)', '<p>x</p>\n'],
  [
    '[x](https://a.b "say \\"hi\\"")',
    `<p><a href="https://a.b" title="say &quot;hi&quot;" ${anchor}>x</a></p>\n`,
  ],
  ['[x](MAILTO:a@b.c)', `<p><a href="MAILTO:a@b.c" ${anchor}>x</a></p>\n`],
  ['[x](<https://a.b/c%20d e>)', `<p><a href="https://a.b/c%20d%20e" ${anchor}>x</a></p>\n`],
  ['![a **bold** cat](https://a.b/c.png)', '<p>a bold cat</p>\n'],
  ['[a](//other.example) [b](/auth/handoff) [c](http:/auth/handoff)', '<p>a b c</p>\n'],
  ['![the `main` *loop*](x)', '<p>the main loop</p>\n'],
  [
    '2024-05-12 دما -5% و +98 21 8888 1234',
    '<p><span class="ltr-run">2024-05-12</span> دما <span class="ltr-run">-5%</span> و <span class="ltr-run">+98 21 8888 1234</span></p>\n',
  ],
  [
    'An English text\n\nبا یک بند فارسی دربارهٔ React',
    '<p>An English text</p>\n<p dir="rtl">با یک بند فارسی دربارهٔ React</p>\n',
  ],
  ['با C++ بنویس', '<p>با <span class="ltr-run">C++</span> بنویس</p>\n'],
  ['[1]: https://a.b', `<p>[1]: <a href="https://a.b" ${anchor}>https://a.b</a></p>\n`],
  ['one\ntwo', '<p>one<br>\ntwo</p>\n'],
  ['~~old~~ and run main.py', '<p><s>old</s> and run main.py</p>\n'],
  ['', ''],
])('%j', (text, html) => expect(renderSafeMarkdown(text)).toBe(html))
