/*
 * Runs readLinkedText over a table of HTML strings and compares whole results: decoded entities,
 * links, a dropped image tag, a code point that is no character, and a long run of unclosed
 * brackets.
 */
import { expect, it } from 'vitest';
import { readLinkedText } from './readLinkedText';

it.each([
  { html: 'Plain &amp; simple', paragraphs: [[{ text: 'Plain & simple' }]] },
  {
    html: '<p>One <b>two</b></p>\n<p>See <a class="x" href="https://a.example/?b=1&amp;c=2">this</a>.</p>',
    paragraphs: [
      [{ text: 'One ' }, { text: 'two' }],
      [{ text: 'See ' }, { text: 'this', href: 'https://a.example/?b=1&c=2' }, { text: '.' }],
    ],
  },
  { html: '<img src=x onerror=alert(1)>&#60;b&#62; &#xD800;', paragraphs: [[{ text: '<b> ' }]] },
  { html: `${'<'.repeat(10_000)}`, paragraphs: [] },
])('reads $html as text', ({ html, paragraphs }) => {
  expect(readLinkedText(html)).toEqual(paragraphs);
});
