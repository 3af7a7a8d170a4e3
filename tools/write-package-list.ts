import { existsSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';

const PAGE = 'packages/README.md';
const LIST = /(<!-- list of packages -->\n).*?(<!-- end of list -->)/s;

/** The comment at the top of an entry file, parted from the first export by an empty line. */
const SENTENCE = /^\/\*\* (.+) \*\/\n\n/;

/**
 * Writes the list of all packages at the beginning of packages/README.md, from the sentence at the top of each one's
 * `src/index.ts`: `npx tsx tools/write-package-list.ts`. With `--check` it only says what is missing or old.
 */
function main(isCheck: boolean): void {
  const folders = readdirSync('packages').filter((folder) => existsSync(`packages/${folder}/src/index.ts`));
  const sentences = folders.map(
    (folder) => SENTENCE.exec(readFileSync(`packages/${folder}/src/index.ts`, 'utf8'))?.[1],
  );
  const unnamed = folders.filter((_, index) => !sentences[index]);
  for (const folder of unnamed) {
    console.error(`packages/${folder}/src/index.ts: begin with a line such as "/** Keeps the user's contacts. */"`);
  }
  const rows = folders.map((folder, index) => `| [\`${folder}\`](${folder}) | ${sentences[index]} |\n`);
  const page = readFileSync(PAGE, 'utf8');
  const current = page.replace(
    LIST,
    (_, start, end) => `${start}| package | what |\n| --- | --- |\n${rows.join('')}${end}`,
  );
  const isOld = current !== page;
  if (isCheck && isOld) console.error(`The list in ${PAGE} is old. Run: npx tsx tools/write-package-list.ts`);
  if (!isCheck && unnamed.length === 0) writeFileSync(PAGE, current);
  process.exitCode = unnamed.length > 0 || (isCheck && isOld) ? 1 : 0;
}

if (process.argv[1] === fileURLToPath(import.meta.url)) main(process.argv.includes('--check'));
