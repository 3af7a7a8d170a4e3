/*
 * Bundles the gallery as a web app, serves it, and photographs its sections in Chromium, each once
 * light and once dark. The sections come from the command line or, without any, from the buttons
 * on the gallery's own first page. A single browser page takes all pictures one after the other,
 * so its size and address are set back before each. Browser and server are closed even when a
 * picture fails.
 */
import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import { chromium, type Page } from 'playwright-core';
import { bundle } from '../lib/bundle';
import { CHROMIUM_ARGS, ensureChromium } from '../lib/chromium';
import { serveApp } from '../lib/serve';

const PHONE = { width: 412, height: 915 };
const FOLDER = join('.cache', 'gallery');

/**
 * Takes a picture of every section of the gallery, light and dark, each at its whole length.
 * `node tools/run.mjs gallery [--text 2] [section ...]`; `--text 2` doubles the text.
 */
export async function main(args: string[]) {
  const textAt = args.indexOf('--text');
  // `splice` takes the flag and its value out of `args`, so that only section names remain:
  // `--text 2 Rows` gives 2 and leaves `Rows`.
  const textScale = textAt < 0 ? 1 : Number(args.splice(textAt, 2)[1]);
  const { folder, exitCode, output } = await bundle({ platform: 'web', project: 'tools/gallery' });
  if (exitCode !== 0) throw new Error(output);
  const server = await serveApp({ folder });
  const browser = await chromium.launch({ executablePath: ensureChromium(), args: CHROMIUM_ARGS });
  mkdirSync(FOLDER, { recursive: true });

  try {
    const page = await browser.newPage({ viewport: PHONE, deviceScaleFactor: 2 });
    // An init script runs again on each navigation, so the size holds for every picture. A scale
    // of 2 makes the root font 32px.
    await page.addInitScript(`addEventListener('DOMContentLoaded', () => {
      document.documentElement.style.fontSize = '${16 * textScale}px';
    })`);
    page.on('pageerror', (error) => console.error(`the page failed: ${error.message}`));
    page.on('console', (message) => {
      const isIconOfPage = message.location().url.endsWith('/favicon.ico');
      if (message.type() === 'error' && !isIconOfPage) console.error(message.text());
    });
    const sections = args.length > 0 ? args : await sectionNames(page, server.url);
    for (const section of sections) {
      for (const theme of ['light', 'dark']) {
        // The picture before has stretched the viewport; its height must be back at 915 before the
        // next section is laid out and measured.
        await page.setViewportSize(PHONE);
        // Changing only the part after `#` doesn't load a page anew, and the gallery reads it
        // once, at its start. The blank page in between forces a full load.
        await page.goto('about:blank');
        await page.goto(`${server.url}/#${encodeURIComponent(section)}/${theme}`);
        await page.locator('[role="button"]').first().waitFor();
        await page.waitForTimeout(900);
        // Stretches the viewport until the section needs no scrolling, since a screenshot shows
        // only what the viewport holds.
        await page.setViewportSize({ ...PHONE, height: await contentHeight(page) });
        await page.waitForTimeout(200);
        const path = join(FOLDER, `${section.toLowerCase().replaceAll(' ', '-')}-${theme}.png`);
        await page.screenshot({ path });
        console.log(path);
      }
    }
  } finally {
    await browser.close();
    await server.stop();
  }
}

async function sectionNames(page: Page, url: string): Promise<string[]> {
  await page.goto(url);
  await page.getByTestId('component-gallery').waitFor();
  const buttons = await page.getByTestId('component-gallery').getByRole('button').allInnerTexts();
  return buttons.map((name) => name.trim()).filter(Boolean);
}

/** The height at which the whole content is visible without scrolling. */
function contentHeight(page: Page): Promise<number> {
  return page.evaluate(() => {
    const hidden = [...document.querySelectorAll<HTMLElement>('#root *')]
      .filter((element) => getComputedStyle(element).overflowY === 'auto')
      .map((element) => element.scrollHeight - element.clientHeight);
    // Only the scroller that hides the most counts. One that is 700 high with 2000 of content
    // hides 1300, so a window of 915 becomes 2215. The 0 covers a page without scrollers.
    return innerHeight + Math.max(0, ...hidden);
  });
}
