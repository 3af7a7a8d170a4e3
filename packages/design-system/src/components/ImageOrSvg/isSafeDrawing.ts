const DEEPEST = 100;
const MOST_ELEMENTS = 20_000;
/** With all that is drawn again by reference. */
const MOST_DRAWN = 50_000;
const LONGEST_CHAIN = 20;
/** Of one element: what fills it, what lies around it, and what it shows. */
const MOST_REFERENCES = 20;

type Named = { size: number; references: string[]; drawn?: number; chain?: number };

const TAG = /<(?:!--[\s\S]*?(?:-->|$)|[!?][^>]*>|(\/?)([\w:.-]+)((?:[^<>"']|"[^"]*"|'[^']*')*)>)/y;
const REFERENCE = /(?:href\s*=\s*["']?\s*|url\(\s*["']?\s*)#([^"')\s>]*)/gi;
const LOADS_PICTURE = /^(?:\w+:)?(?:image|feImage|use)$/i;
const OUTSIDE = /href\s*=\s*["']?\s*(?!#|data:)[^"'\s]/i;

/**
 * Whether a phone can draw a stranger's SVG. Its library follows references without an end, which takes the whole app
 * with it, and loads pictures from anywhere, which tells their owner who is looking.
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

/** Endless for what holds itself, and for a chain that is too long to be followed. */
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
