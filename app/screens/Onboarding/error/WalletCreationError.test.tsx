/*
 * Runs the error screen in a browser together with the consent sheets, and follows one path:
 * support is requested, data sharing is declined, and the support page opens.
 */
import { expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import { CONSENT_SHEETS } from '~/components/UI/Consent/routes';
import { SupportConsentSelectorsIDs as sheet } from '~/components/UI/Consent/testIds';
import { HelpLinks } from '~/constants/urls';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { links } from '~/platform/links';
import { press } from '~/test/gestures';
import { renderFeature } from '~/test/renderFeature';
import { WalletCreationError } from './WalletCreationError';

const { WALLET_CREATION_ERROR } = RouteNames.ONBOARDING;

it('asks what data support may get before it opens the support page', async () => {
  // Replaces the real opening of links, so the test stays on its page and can inspect the calls.
  const open = vi.spyOn(links, 'open').mockResolvedValue();
  const screens = { [WALLET_CREATION_ERROR]: { getComponent: () => WalletCreationError } };
  await renderFeature({ screens, sheets: CONSENT_SHEETS });
  NavigationHolder.navigation?.navigate(WALLET_CREATION_ERROR, { error: new Error('The disk is full') });
  await page.getByRole('button', { name: 'Contact support' }).click();
  await expect.element(page.getByTestId(sheet.CONTAINER)).toBeVisible();
  // Checked while the sheet is still unanswered, which proves that the request alone opens
  // nothing.
  expect(open).not.toHaveBeenCalled();
  await press(sheet.DECLINE_BUTTON);
  // Polls because the link may open some time after the press. Exactly one call is expected.
  await expect.poll(() => open.mock.calls).toEqual([[HelpLinks.SUPPORT]]);
});
