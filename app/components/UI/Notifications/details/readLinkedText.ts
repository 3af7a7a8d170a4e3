/** A piece of a paragraph. With `href` it is a link. */
export type TextPiece = { text: string; href?: string };

const ENTITIES: Readonly<Record<string, string>> = {
  amp: '&',
  lt: '<',
  gt: '>',
  quot: '"',
  apos: "'",
  nbsp: ' ',
  ndash: '–',
  mdash: '—',
  hellip: '…',
  rsquo: '’',
  lsquo: '‘',
  ldquo: '“',
  rdquo: '”',
};
/**
 * Matches opening and closing names alike, so "</p>\n<p>" starts two paragraphs. The one between
 * holds only a space and is filtered out at the end.
 */
const ENDS_PARAGRAPH = /^\/?(p|div|br|li|ul|ol|h[1-6]|tr|table|section|blockquote|hr)$/;

/** Reads HTML as paragraphs of text and links. The HTML itself is never rendered. */
export function readLinkedText(html: string): TextPiece[][] {
  const paragraphs: TextPiece[][] = [[]];
  let href: string | undefined;
  // The capturing group makes split keep the tags between the texts. A part that starts with "<"
  // but is no complete tag is dropped.
  for (const part of html.split(/(<[^<>]*>)/)) {
    const tag = /^<\s*(\/?[a-z\d]+)/i.exec(part)?.[1]?.toLowerCase();
    if (tag === 'a') href = readHref(part);
    else if (tag === '/a') href = undefined;
    else if (tag && ENDS_PARAGRAPH.test(tag)) paragraphs.push([]);
    else if (!part.startsWith('<')) {
      // Decoding waits until the tags are split off, so "&#60;b&#62;" becomes the visible text
      // "<b>" and never counts as a tag.
      const text = decode(part).replace(/\s+/g, ' ');
      if (text) paragraphs.at(-1)?.push(href ? { text, href } : { text });
    }
  }
  return paragraphs.filter((pieces) => pieces.some(({ text }) => text.trim()));
}

function readHref(tag: string): string | undefined {
  // Reads quoted values only. Without a match both groups are undefined, and the text of the link
  // stays plain.
  const [, double, single] = /\shref\s*=\s*(?:"([^"]*)"|'([^']*)')/i.exec(tag) ?? [];
  const href = double ?? single;
  return href && decode(href).trim();
}

const decode = (text: string) =>
  text.replace(/&(#\d{1,7}|#x[\da-f]{1,6}|[a-z]{1,10});/gi, (whole, name: string) => {
    if (!name.startsWith('#')) return ENTITIES[name.toLowerCase()] ?? whole;
    const code = Number(name[1]?.toLowerCase() === 'x' ? `0x${name.slice(2)}` : name.slice(1));
    // String.fromCodePoint throws above 0x10ffff, which seven digits can exceed. Zero and lone
    // surrogates such as "&#xD800;" are dropped too.
    return code > 0 && code <= 0x10ffff && (code < 0xd800 || code > 0xdfff) ? String.fromCodePoint(code) : '';
  });
