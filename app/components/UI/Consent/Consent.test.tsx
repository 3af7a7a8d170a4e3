import { expect, it, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { setDataCollectionForMarketing } from '~/actions/security';
import { Main } from '~/screens/Main';
import { selectMarketingConsent } from '~/selectors/attribution';
import { renderFeature } from '~/test/renderFeature';
import { analytics } from '~/util/analytics';
import { marketingConsentSheet } from './homeSheets';
import { CONSENT_SHEETS } from './routes';
import { ExperienceEnhancerBottomSheetSelectorsIDs as ids } from './testIds';

const Home = () => <Main>{null}</Main>;

it('asks about marketing only users who share usage data, and treats a dismissed question as no', async () => {
  const tables = { main: () => ({ homeSheets: { marketingConsent: () => marketingConsentSheet } }) };
  const { store } = await renderFeature({ home: Home, sheets: CONSENT_SHEETS, tables });
  const getConsent = () => selectMarketingConsent(store.getState());
  const identify = vi.spyOn(analytics, 'identify');
  const sheet = page.getByTestId(ids.BOTTOM_SHEET);

  store.dispatch(setDataCollectionForMarketing(null));
  await new Promise((resolve) => setTimeout(resolve, 1000));
  expect(sheet.query()).toBeNull();
  await analytics.optIn();
  await expect.element(sheet).toBeVisible();
  await userEvent.keyboard('{Escape}');
  await expect.element(sheet).not.toBeInTheDocument();
  expect(getConsent()).toBe(false);
  expect(identify.mock.calls).toEqual([[{ has_marketing_consent: false }]]);
});
