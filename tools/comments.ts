import { execFileSync } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';

/** A comma after such an opening leads to the main clause of an honest sentence, unless one of these words follows it. */
const CLAUSE =
  /, (?!(which|whose|who|whom|or|and|but|with|without|not|if|as|to|in|of|for|by|at|on|even|also|except)\b)/;

/** Openings and words that make a stranger read a comment twice. Each gets the first sentence, or the whole comment. */
const RIDDLES: { name: string; isIn(sentence: string, comment: string): boolean }[] = [
  {
    name: 'begins with "Of" and has no main clause',
    isIn: (sentence) => /^Of (?!(course|these|them|all)\b)/.test(sentence) && !CLAUSE.test(sentence),
  },
  {
    name: 'begins with "As" and has no main clause',
    isIn: (sentence) => /^As (?!a rule\b)/.test(sentence) && !CLAUSE.test(sentence),
  },
  {
    name: 'begins with "The same" and does not say as what',
    isIn: (sentence) => /^The same([,.;:]| (for|of|in|with|on|to|at|by|from|without|there|here)\b)/.test(sentence),
  },
  {
    name: 'begins with "Those" and does not say what',
    isIn: (sentence) => /^Those(,| that| who| which| whose| of| in| with| on| from| for| to)\b/.test(sentence),
  },
  {
    name: 'speaks of "whoever" or "nobody" in place of a user, a caller or a service',
    isIn: (_, comment) => /\b(whoever|whomever|nobody's)\b|^nobody\b/i.test(comment),
  },
];

export type Riddle = { line: number; name: string; comment: string };

/** The comments of a file, each in lines of its own, that a stranger would read twice. */
export function findRiddles(source: string): Riddle[] {
  const comments = source.matchAll(/^[ \t]*\{?(\/\*.*?\*\/|\/\/[^\n]*(?:\n[ \t]*\/\/[^\n]*)*)/gms);
  return [...comments].flatMap((match) => {
    const comment = (match[1] ?? '')
      .replace(/^\/\*+|\*\/$|^[ \t]*(\/\/|\*)/gm, '')
      .replace(/\s+/g, ' ')
      .trim();
    const sentence = comment.split(/(?<=[.:]) (?=[A-Z"`])/)[0] ?? '';
    const riddle = RIDDLES.find(({ isIn }) => isIn(sentence, comment));
    if (!riddle) return [];
    return [{ line: source.slice(0, match.index).split('\n').length, name: riddle.name, comment }];
  });
}

/** `tsx tools/comments.ts [path ...]` lists them, by file. */
function main(paths: string[]): void {
  const args = ['ls-files', '-co', '--exclude-standard', '--', ...(paths.length > 0 ? paths : ['.'])];
  const files = execFileSync('git', args, { encoding: 'utf8', maxBuffer: 1e8 })
    .split('\n')
    .filter((file) => /\.(tsx?|cjs|mjs|kt)$/.test(file) && !/src\/built\/|\/comments(\.test)?\.ts$/.test(file))
    .filter((file) => existsSync(file));
  const found = files.flatMap((file) => findRiddles(readFileSync(file, 'utf8')).map((riddle) => ({ file, ...riddle })));
  for (const { file, line, name, comment } of found) console.error(`${file}:${line}: ${name}: ${comment}`);
  console.log(found.length > 0 ? `${found.length} comments to rewrite as plain sentences` : 'comments: in order');
  process.exitCode = found.length > 0 ? 1 : 0;
}

if (process.argv[1] === fileURLToPath(import.meta.url)) main(process.argv.slice(2));
