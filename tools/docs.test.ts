/*
 * Reads the Markdown pages of the repository and runs one test on each. Links, pictures and paths
 * in backticks must lead to something that exists, and a link with a heading must name one of the
 * target page.
 */
import { execFileSync } from 'node:child_process';
import { existsSync, readFileSync, statSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { expect, it } from 'vitest';

/**
 * Includes new pages not yet committed. Git also lists files that are deleted but not yet staged,
 * which `existsSync` drops.
 */
const pages = execFileSync('git', ['ls-files', '-co', '--exclude-standard', '*.md'], { encoding: 'utf8' })
  .split('\n')
  .filter((file) => file && existsSync(file));

it.each(pages)('%s names only files and headings that exist', (page) => {
  const folder = dirname(page);
  // Fenced blocks go first, since the code in them may hold example paths.
  const text = readFileSync(page, 'utf8').replace(/^```.*?^```/gms, '');

  const links = [...text.matchAll(/\]\((?!https?:)([^)#]*)(?:#([^)]+))?\)|src="([^"]+)"/g)];
  const brokenLinks = links.filter(([, file = '', heading, picture]) => {
    const target = picture ?? (file ? join(folder, file) : page);
    return !existsSync(target) || (heading && !headingsOf(target).includes(heading));
  });
  expect(brokenLinks.map(([link]) => link)).toEqual([]);

  // A name with a slash is a path when its first step is a folder at the top or beside the page.
  const paths = [...text.matchAll(/`(?:\.\.\/)*(\w[\w.-]*\/[\w./-]*)`/g)].map(([, path = '']) => path);
  const places = ['.', folder];
  const missing = paths.filter((path) => {
    // With `foo/bar`, if neither place has a folder `foo`, the text is taken for something else,
    // such as a package name.
    const starts = places.filter((place) => isFolder(join(place, path.split('/')[0] as string)));
    return starts.length > 0 && !starts.some((place) => existsSync(join(place, path)));
  });
  expect(missing).toEqual([]);
});

const isFolder = (path: string) => existsSync(path) && statSync(path).isDirectory();

/** The anchors under which a page's headings are linked. */
function headingsOf(page: string): string[] {
  // "## What's new?" becomes `whats-new`: marks are dropped, then spaces turn into hyphens.
  const headings = readFileSync(page, 'utf8').match(/^#+ .*$/gm) ?? [];
  return headings.map((line) =>
    line
      .replace(/^#+ /, '')
      .toLowerCase()
      .replace(/[^\w\s-]/g, '')
      .replace(/\s/g, '-'),
  );
}
