import { controlWorld } from 'local-world/control';
import { testWallets } from 'local-world/wallets';
import { ScrollView } from 'react-native';
import { afterEach, expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { selectDismissedBanners, selectLastDismissedBrazeBanner } from '~/selectors/banners';
import { renderFeature } from '~/test/renderFeature';
import { worldUrl } from '~/test/worldUrl';
import { GrowthBannerSection } from './index';
import { BRAZE_BANNER_TEST_IDS as banner, CarouselTestIds as carousel } from './testIds';

const control = controlWorld(worldUrl);
const Home = () => (
  <ScrollView>
    <GrowthBannerSection sectionIndex={1} totalSectionsLoaded={2} />
  </ScrollView>
);

/** The empty card is visible for only two seconds, so the test must look for it during the press. */
const dismissLast = (id: string) =>
  Promise.all([
    expect.element(page.getByTestId(carousel.EMPTY)).toBeVisible(),
    page.getByTestId(carousel.DISMISS(id)).click(),
  ]);

afterEach(async () => {
  for (const name of ['flags', 'marketing', 'content']) await control.setScenario(name, 'normal');
});

it('shows published and built-in slides in turn, and remembers each dismissed one', async () => {
  const { store } = await renderFeature({ home: Home }, testWallets.funded);
  for (const id of ['slide-rewards', 'slide-notifications']) {
    await expect.element(page.getByTestId(carousel.SLIDE(id))).toBeVisible();
    await page.getByTestId(carousel.DISMISS(id)).click();
  }
  await dismissLast('fund');
  await expect.element(page.getByTestId(carousel.EMPTY)).not.toBeInTheDocument();
  expect(selectDismissedBanners(store.getState())).toEqual(['slide-rewards', 'slide-notifications', 'fund']);
});

it('shows no slide that would connect the wallet or leave the app', async () => {
  await control.setScenario('content', 'hostile');
  await renderFeature({ home: Home }, testWallets.funded);
  await expect.element(page.getByTestId(carousel.SLIDE('fund'))).toBeVisible();
  await page.getByTestId(carousel.DISMISS('fund')).click();
  await expect.element(page.getByTestId(carousel.SLIDE('hostile-4'))).toBeVisible();
  await dismissLast('hostile-4');
});

it("shows the marketing service's banner instead, and disables a link that would connect the wallet", async () => {
  await control.setScenario('flags', 'home-banner');
  await control.setScenario('marketing', 'hostile-link');
  const { store } = await renderFeature({ home: Home }, testWallets.funded);
  await expect.element(page.getByTestId(banner.CARD)).toHaveTextContent('Trade without a fee this week');
  await expect.element(page.getByTestId(banner.PRESSABLE)).toBeDisabled();
  expect(page.getByTestId(banner.CTA).query()).toBeNull();
  await page.getByTestId(banner.DISMISS_BUTTON).click();
  await expect.element(page.getByTestId(banner.CONTAINER)).not.toBeInTheDocument();
  expect(selectLastDismissedBrazeBanner(store.getState())).toBe('winter');
});
