import { CardProviderError } from '@nembra/card-controller';
import { focusManager } from '@tanstack/query-core';
import { baseDollar, cardContracts } from 'local-world/addresses';
import { controlWorld } from 'local-world/control';
import { testWallets } from 'local-world/wallets';
import { erc20Abi } from 'viem';
import { afterEach, expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import { getCardSDK, keepOnboardingProgress, readOnboardingProgress } from '~/core/Card';
import { EngineHolder } from '~/core/Engine/holder';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { connect } from '~/test/connect';
import { expectRoute } from '~/test/currentRoute';
import { button, press, type } from '~/test/gestures';
import { withConfirm } from '~/test/openPayingWallet';
import { renderFeature } from '~/test/renderFeature';
import { watchForSecrets } from '~/test/watchForSecrets';
import { worldUrl } from '~/test/worldUrl';
import { CardDeveloperOptionsSection } from '../developer';
import { CARD_SCREENS } from '../routes';
import { CardHomeSelectors } from '../testIds';
import { CardOnboardingSelectors as ids, RegionSelectorSelectors as regions } from './testIds';

const control = controlWorld(worldUrl);
const { CARD } = RouteNames;
const { ONBOARDING } = CARD;
const password = 'a password for one card';

afterEach(async () => {
  await control.setScenario('card', 'normal');
  await control.setScenario('immersve', 'normal');
  await control.setScenario('baanx', 'normal');
  await control.setBlocks({ chainId: 8453, blocks: 'instant' });
});

const apply = () =>
  NavigationHolder.navigation?.navigate(CARD.ROOT, {
    screen: CARD.HOME,
    params: { screen: CARD.ONBOARDING.ROOT },
  } as never);

async function choose(field: string, country: string) {
  await press(field);
  await page.getByTestId(regions.ITEM).filter({ hasText: country }).click();
}

it('leads from a country to an open account, continues after a restart, and stores no personal data', async () => {
  const email = 'grace@example.com';
  await renderFeature({ screens: CARD_SCREENS }, testWallets.new);
  const leaks = watchForSecrets();
  apply();
  await expectRoute(ONBOARDING.SIGN_UP);
  await choose(ids.SIGN_UP_COUNTRY, 'Germany');
  await type(ids.SIGN_UP_EMAIL, email);
  await type(ids.SIGN_UP_PASSWORD, 'short');
  await press(ids.SIGN_UP_CONTINUE);
  await expect.element(page.getByText(/at least 15 characters/)).toBeVisible();
  await type(ids.SIGN_UP_PASSWORD, password);
  await press(ids.SIGN_UP_CONTINUE);
  await expectRoute(ONBOARDING.CONFIRM_EMAIL);
  await type(ids.CODE_INPUT, '000000');
  await expect.element(page.getByText('Invalid verification code')).toBeVisible();
  const readCode = () => control.run('baanx', 'readCode', { receiver: email }) as Promise<string>;
  const usedCode = await readCode();
  await control.setScenario('baanx', 'answer-lost', { only: '/email/verify' });
  await type(ids.CODE_INPUT, usedCode);
  await expect.element(page.getByText(/What you typed is still here/)).toBeVisible();
  await expect.element(page.getByTestId(ids.CODE_INPUT)).toHaveValue(usedCode);
  await control.setScenario('baanx', 'normal');
  await button('Continue').click();
  await expect.element(page.getByText(/ask for another/)).toBeVisible();
  // The page's own button sends another code only after half a minute.
  await getCardSDK().emailVerificationSend({ email });
  await type(ids.CODE_INPUT, await readCode());

  await expectRoute(ONBOARDING.SET_PHONE_NUMBER);
  await type(ids.PHONE_INPUT, '30');
  await press(ids.CONTINUE);
  await expect.element(page.getByText(/4 to 15 digits/)).toBeVisible();
  await type(ids.PHONE_INPUT, '030 123 456');
  await press(ids.CONTINUE);
  await expectRoute(ONBOARDING.CONFIRM_PHONE_NUMBER);
  await control.setScenario('baanx', 'answer-lost', { only: '/phone/verify' });
  await type(ids.CODE_INPUT, (await control.run('baanx', 'readCode', { receiver: '+4930123456' })) as string);
  await expect.element(page.getByText(/What you typed is still here/)).toBeVisible();
  await control.setScenario('baanx', 'normal');
  await button('Continue').click();

  await expectRoute(ONBOARDING.VERIFY_IDENTITY);
  await press(ids.CONTINUE);
  await expect.element(page.getByTestId(ids.VERIFF_PAGE)).toBeVisible();
  // The page is closed without a message: only the issuer knows that the documents were submitted.
  await control.run('baanx', 'decideIdentity', { email, isApproved: false });
  await button('Close').click();
  await expectRoute(ONBOARDING.KYC_FAILED);
  await control.run('baanx', 'decideIdentity', { email, isApproved: true });

  NavigationHolder.navigation?.goBack();
  apply();
  await expectRoute(ONBOARDING.PERSONAL_DETAILS);
  await type(ids.FIRST_NAME, 'Grace');
  await type(ids.LAST_NAME, 'Hopper');
  await press(ids.DATE_OF_BIRTH);
  const day = page.getByLabelText('Choose a day');
  await day.fill('1990-12-09');
  day.element().dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }));
  await choose(ids.NATIONALITY, 'Switzerland');
  await press(ids.CONTINUE);
  await expectRoute(ONBOARDING.PHYSICAL_ADDRESS);
  await type(ids.ADDRESS_LINE_1, 'Torstraße 1');
  await type(ids.CITY, 'Berlin');
  await type(ids.ZIP, '10119');
  await press(ids.CONTINUE);
  await expectRoute(ONBOARDING.CONSENT);
  await press(ids.CONSENT);
  await press(ids.CONTINUE);
  await expectRoute(ONBOARDING.COMPLETE);
  await button('Continue').click();
  // The password was forgotten with the earlier screens.
  await expectRoute(CARD.AUTHENTICATION);
  expect(await leaks.find({ password, day: '1990-12-09', street: 'Torstraße 1' })).toEqual([]);
});

it('asks only what the second issuer does not know yet, and ends with a card whose used-up limit can be raised', async () => {
  const [address] = testWallets.funded.addresses;
  await renderFeature(withConfirm({ screens: CARD_SCREENS }), testWallets.funded);
  const leaks = watchForSecrets();
  apply();
  await choose(ids.SIGN_UP_COUNTRY, 'Australia');
  await button('Continue').click();
  await expectRoute(ONBOARDING.IMMERSVE);
  await press(ids.CONTINUE);
  await type(ids.SIGN_UP_EMAIL, 'ada@example.com');
  await type(ids.PHONE_INPUT, '+61 412 345 678');
  await press(ids.CONTINUE);
  await expect.element(page.getByText('Show who you are')).toBeVisible();
  await button('Continue').click();
  const check = page.getByTestId(ids.VERIFF_PAGE);
  await expect.element(check).toBeVisible();
  const readAddress = () => document.querySelector('iframe')?.src;
  await expect.poll(readAddress).toContain('session=');
  const opened = readAddress();
  const countQuestions = async () =>
    (await control.readRequests('immersve')).filter(({ path }) => path?.endsWith('/spending-prerequisites')).length;
  const before = await countQuestions();
  // The applicant has photographed a document with the phone's own camera.
  focusManager.setFocused(false);
  focusManager.setFocused(true);
  await expect.poll(countQuestions).toBeGreaterThan(before);
  await expect.element(check).toBeVisible();
  expect(readAddress()).toBe(opened);
  await control.run('immersve', 'decideIdentity', { address, isApproved: true });
  await button('Close').click();
  await type(ids.SPEND_INPUT, '500');
  await press(ids.CONTINUE);
  await type(ids.LIMIT_INPUT, '12,345678');
  await press(ids.CONTINUE);
  await control.setScenario('immersve', 'making');
  const { CardController } = EngineHolder.context;
  const { createCard } = CardController;
  vi.spyOn(CardController, 'createCard').mockImplementationOnce(async (request) => {
    await createCard(request);
    throw new CardProviderError('Network', 'The answer was lost');
  });
  await button('Confirm').click();
  await expect.element(page.getByText('Your card is being made')).toBeVisible();
  await control.setScenario('immersve', 'normal');
  await expect.element(page.getByText('Your card is ready to pay.')).toBeVisible();
  expect(EngineHolder.context.CardController.state.cardHomeData?.primaryFundingAsset).toMatchObject({
    spendingCap: '12.345678',
  });
  const { accessToken = '' } = (await EngineHolder.context.CardController.getValidTokens()) ?? {};
  expect(await leaks.find({ accessToken })).toEqual([]);
  await button('Continue').click();
  await expectRoute(CARD.HOME);

  const base = connect(8453);
  await base.impersonateAccount({ address });
  const { address: dollar } = baseDollar;
  const nothing = { abi: erc20Abi, functionName: 'approve', args: [cardContracts.immersve, 0n] } as const;
  const hash = await base.writeContract({ ...nothing, address: dollar, account: address, chain: null });
  await base.waitForTransactionReceipt({ hash });
  CardController.invalidateFetch();
  await CardController.fetchCardHomeData({ force: true });
  await press(CardHomeSelectors.RAISE_LIMIT_BUTTON);
  await expectRoute(CARD.ACCOUNT_LIMIT);

  // The user goes on while the new limit waits for the chain.
  await control.setBlocks({ chainId: 8453, blocks: 'manual' });
  await type(ids.LIMIT_INPUT, '20');
  await press(ids.CONTINUE);
  await button('Confirm').click();
  await expect.element(button('Confirm')).not.toBeInTheDocument();
  await button('Back').click();
  await press(CardHomeSelectors.PIN_ROW);
  await expectRoute(CARD.SET_PIN);
  await control.setBlocks({ chainId: 8453, blocks: 'instant' });
  await expect.poll(() => CardController.state.cardHomeData?.primaryFundingAsset?.spendingCap).toBe('20');
  await expectRoute(CARD.SET_PIN);
});

it('puts people on a waiting list if neither issuer serves their country', async () => {
  await control.setScenario('card', 'wrong');
  await renderFeature({ screens: CARD_SCREENS }, testWallets.new);
  apply();
  await choose(ids.SIGN_UP_COUNTRY, 'Switzerland');
  await expect.element(page.getByText(/Some countries couldn’t be loaded/)).toBeVisible();
  await expect.element(page.getByTestId(ids.SIGN_UP_CONTINUE)).toBeEnabled();
  await control.setScenario('card', 'normal');
  await press(ids.SIGN_UP_CONTINUE);
  await button('Join the waitlist').click();
  await type(ids.SIGN_UP_EMAIL, 'heidi@example.com');
  await press(ids.CONTINUE);
  await expect.element(page.getByText('You’re on the list')).toBeVisible();
  expect(await control.run('card', 'readWaitlist', {})).toContainEqual({ email: 'heidi@example.com', country: 'CH' });
});

it('begins anew after a developer has reset the application', async () => {
  await renderFeature({ home: CardDeveloperOptionsSection, screens: CARD_SCREENS }, testWallets.new);
  await keepOnboardingProgress({ onboardingId: 'begun', contactVerificationId: 'known' });
  await button('Card: reset the application').click();
  await expect.poll(readOnboardingProgress).toEqual({});
});
