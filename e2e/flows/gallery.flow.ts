/*
 * Walks from the menu through the settings to the component gallery on a phone that asks for
 * reduced motion. Three sections are sampled over successive frames and must keep one look, then
 * two shared sheets are opened and closed.
 */
import { testWallets } from 'local-world';
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { menuScreen } from '../drivers/menu';
import { setStage } from '../support/openApp';

it('reaches the gallery from the settings, where nothing moves for a user who wants less motion', async () => {
  const { openPhone } = await setStage();
  const page = await openPhone({ wallet: testWallets.manyAccounts, reducedMotion: 'reduce' });
  await menuScreen(page).open();
  await menuScreen(page).choose('SETTINGS');
  await page.getByRole('button', { name: 'Component gallery' }).click();
  const open = (name: string) => page.getByRole('button', { name, exact: true }).click();

  for (const section of ['Buttons', 'Loading', 'Marks']) {
    await open(section);
    expect(await countLooks(page), section).toBe(1);
    await page.goBack();
  }

  await open('Shared sheets');
  await open('Explanation');
  await page.getByRole('dialog', { name: 'Network fee' }).waitFor();
  await page.goBack();
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  await open('Question');
  await open('Cancel');
});

/** Counts the different looks of the gallery in twenty frames after its first layout. It is 1 if nothing moves. */
function countLooks(page: Page): Promise<number> {
  return page.evaluate(async () => {
    const looks = new Set<string>();
    // The first six frames let the layout settle, so frames 6 to 25 give the twenty samples.
    for (let frame = 0; frame < 26; frame++) {
      await new Promise(requestAnimationFrame);
      const styles = [...document.querySelectorAll('[data-testid=component-gallery] *')].map((one) =>
        getComputedStyle(one),
      );
      // Each element adds a string such as "1none40px", and the set keeps one entry per distinct
      // page, so a single changed height makes the count 2.
      if (frame >= 6) looks.add(styles.map(({ opacity, transform, height }) => opacity + transform + height).join());
    }
    return looks.size;
  });
}
