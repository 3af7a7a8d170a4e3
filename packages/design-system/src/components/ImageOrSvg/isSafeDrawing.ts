const DEEPEST = 100;
const MOST_ELEMENTS = 20_000;
/** Counts an element again for every reference to it. */
const MOST_DRAWN = 50_000;
const LONGEST_CHAIN = 20;
/** The limit for one element, which may refer to others in its fill, its stroke and its link. */
const MOST_REFERENCES = 20;

type Named = { size: number; references: string[]; drawn?: number; chain?: number };

const TAG = /<(?:!--[\s\S]*?(?:-->|$)|[!?][^>]*>|(\/?)([\w:.-]+)((?:[^<>"']|"[^"]*"|'[^']*')*)>)/y;
const REFERENCE = /(?:href\s*=\s*["']?\s*|url\(\s*["']?\s*)#([^"')\s>]*)/gi;
const LOADS_PICTURE = /^(?:\w+:)?(?:image|feImage|use)$/i;
const OUTSIDE = /href\s*=\s*["']?\s*(?!#|data:)[^"'\s]/i;

/**
 * Whether a phone can safely draw an SVG from the network. The SVG library follows circular references without end,
 * which crashes the app, and loads pictures from any address, which reveals the user's IP address.
 */
export function isSafeDrawing(markup: string): boolean {
  const text = markup.replace(/&#(?:35|x0*23);/gi, '#');
  const named = new Map<string, Named>();
  const drawing: Named = { size: 0, references: [] };
  const open: Named[][] = [[drawing]];
  for (let at = text.indexOf('<'); at !== -1; at = text.indexOf('<', TAG.lastIndex)) {
    TAG.lastIndex = at;
    const tag = TAG.exec(text);
    if (!tag) return false;
    const [, slash, name, attributes = ''] = tag;
    if (name === undefined) continue;
    if (slash) {
      if (open.length > 1) open.pop();
      continue;
    }
    if (open.length > DEEPEST || drawing.size >= MOST_ELEMENTS) return false;
    if (LOADS_PICTURE.test(name) && OUTSIDE.test(attributes)) return false;
    const around = open.at(-1) ?? [];
    const id = /\sid\s*=\s*["']?\s*([^"'\s>]+)/i.exec(attributes)?.[1];
    const own = id === undefined ? undefined : (named.get(id) ?? { size: 0, references: [] });
    if (id !== undefined && own) named.set(id, own);
    const holders = own && !around.includes(own) ? [...around, own] : around;
    const references = [...attributes.matchAll(REFERENCE)].map(([, target = '']) => target);
    if (references.length > MOST_REFERENCES) return false;
    for (const holder of holders) {
      holder.size += 1;
      holder.references.push(...references);
    }
    if (!attributes.endsWith('/')) open.push(holders);
  }
  return countDrawn(drawing, named, 0) <= MOST_DRAWN;
}

/** Infinite for an element that contains itself, and for a reference chain that is too long. */
function countDrawn(one: Named, named: ReadonlyMap<string, Named>, depth: number): number {
  if (one.drawn !== undefined) return depth + (one.chain ?? 0) > LONGEST_CHAIN ? Number.POSITIVE_INFINITY : one.drawn;
  if (depth > LONGEST_CHAIN) return Number.POSITIVE_INFINITY;
  let drawn = one.size;
  let chain = 0;
  for (const id of one.references) {
    const next = named.get(id);
    if (!next) continue;
    drawn += countDrawn(next, named, depth + 1);
    chain = Math.max(chain, 1 + (next.chain ?? 0));
    if (drawn > MOST_DRAWN) return Number.POSITIVE_INFINITY;
  }
  one.drawn = drawn;
  one.chain = chain;
  return drawn;
}
