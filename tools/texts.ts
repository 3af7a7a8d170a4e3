import { execFileSync } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { en } from '~/locales/en';
import { LANGUAGE_CODES, loadTranslation } from '~/locales/languages';
import type { Texts } from '~/locales/types';

export type Source = { file: string; source: string };

export type TextFaults = {
  /** The keys that the code uses but that have no text, each with its file. */
  missing: string[];
  /** The keys of texts that no code uses. */
  unused: string[];
};

/** Compares the texts with the code that shows them. */
export function findTextFaults({ texts, sources }: { texts: Texts; sources: Source[] }): TextFaults {
  const keys = new Set([...entriesOf(texts)].map(([key]) => key));
  const sections = Object.keys(texts).join('|');
  // A quoted text that begins with a section's name may be a key. With an expression inside, it stands for several
  // keys.
  const quoted = new RegExp(`['"\`]((?:${sections})\\.[\\w.-]*(?:\\$\\{[^}]*\\}[\\w.-]*)*)['"\`]`, 'g');
  const used = new Set<string>();
  const missing: string[] = [];
  for (const { file, source } of sources) {
    for (const match of source.matchAll(quoted)) {
      const name = match[1] as string;
      const found = findKeys(name, keys);
      for (const key of found) used.add(key);
      if (found.length > 0) continue;
      const isLookup = /\b(strings|t)\(\s*$/.test(source.slice(0, match.index));
      if (isLookup) missing.push(`${file}: there is no text ${name}`);
    }
  }
  return { missing, unused: [...keys].filter((key) => !used.has(key)) };
}

/** Translations whose placeholders differ from the English ones: they would show "{{amount}}", or lose the amount. */
export function findPlaceholderFaults({ texts, translation }: { texts: Texts; translation: Texts }): string[] {
  const english = new Map(entriesOf(texts));
  return [...entriesOf(translation)]
    .filter(([key, text]) => placeholdersOf(text) !== placeholdersOf(english.get(key) ?? ''))
    .map(([key]) => `the placeholders of ${key} differ from the English ones`);
}

/** The keys of texts that a language lacks. The developer options are in no release, and only in English. */
export function findUntranslated({ texts, translation }: { texts: Texts; translation: Texts }): string[] {
  const translated = new Set([...entriesOf(translation)].map(([key]) => key));
  return [...entriesOf(texts)]
    .map(([key]) => key)
    .filter((key) => !translated.has(key) && !key.startsWith('developer.'));
}

function* entriesOf(texts: Texts, path = ''): Generator<[key: string, text: string]> {
  for (const [name, value] of Object.entries(texts)) {
    if (typeof value === 'string') yield [path + name, value];
    else yield* entriesOf(value, `${path}${name}.`);
  }
}

function findKeys(name: string, keys: Set<string>): string[] {
  if (!name.includes('${')) return keys.has(name) ? [name] : [];
  const pattern = toPattern(name);
  return [...keys].filter((key) => pattern.test(key));
}

function toPattern(template: string): RegExp {
  const literals = template.split(/\$\{[^}]*\}/).map((literal) => literal.replaceAll('.', '\\.'));
  return new RegExp(`^${literals.join('.+')}$`);
}

function placeholdersOf(text: string): string {
  return [...new Set(text.match(/\{\{\w+\}\}/g))].sort().join();
}

async function main() {
  const files = execFileSync('git', ['ls-files', '-co', '--exclude-standard', 'app', 'packages', 'e2e'], {
    encoding: 'utf8',
  })
    .split('\n')
    .filter(
      (file) =>
        existsSync(file) && /\.tsx?$/.test(file) && !/^app\/locales\/(en|translations)\/|\.test\.tsx?$/.test(file),
    );
  const sources = files.map((file) => ({ file, source: readFileSync(file, 'utf8') }));
  const texts = Object.fromEntries(Object.entries(en).map(([section, load]) => [section, load()]));
  const { missing, unused } = findTextFaults({ texts, sources });
  const faults = [...missing];
  // While a screen is being built its texts may come first.
  if (process.argv.includes('--unused')) faults.push(...unused.map((key) => `nothing shows the text ${key}`));
  for (const code of LANGUAGE_CODES) {
    const translation = await loadTranslation(code);
    if (process.argv.includes('--untranslated') && code !== 'en') {
      faults.push(...findUntranslated({ texts, translation }).map((key) => `${code}: ${key} is not translated`));
    }
    faults.push(...findPlaceholderFaults({ texts, translation }).map((fault) => `${code}: ${fault}`));
  }
  for (const fault of faults) console.error(fault);
  if (faults.length > 0) process.exitCode = 1;
  else console.log(`texts: ${[...entriesOf(texts)].length} in order`);
}

if (process.argv[1] === fileURLToPath(import.meta.url)) await main();
