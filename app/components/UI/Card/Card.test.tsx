import { renderShortAddress } from '@nembra/primitives';
import { cardContracts, cardNetworks } from 'local-world/addresses';
import { controlWorld } from 'local-world/control';
import { testWallets } from 'local-world/wallets';
import { erc20Abi } from 'viem';
import { afterEach, expect, it, onTestFinished, vi } from 'vitest';
import { page } from 'vitest/browser';
import { toggleBasicFunctionality } from '~/actions/settings';
import { finishSpendingDelegation, getCardSDK } from '~/core/Card';
import { Engine } from '~/core/Engine';
import { ReduxService } from '~/core/redux/ReduxService';
import { strings } from '~/locales/i18n';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectIsCardOffered } from '~/selectors/cardController';
import { connect } from '~/test/connect';
import { expectRoute } from '~/test/currentRoute';
import { button, press, type } from '~/test/gestures';
import { mintToken } from '~/test/mintToken';
import { withConfirm } from '~/test/openPayingWallet';
import { renderFeature } from '~/test/renderFeature';
import { selectNewAccount } from '~/test/selectNewAccount';
import { watchForSecrets } from '~/test/watchForSecrets';
import { worldUrl } from '~/test/worldUrl';
import { noteReceiver } from './order/DaimoPayModal';
import { CARD_SCREENS } from './routes';
import {
  CardHomeSelectors,
  CashbackSelectors,
  ChooseYourCardSelectors,
  CreditRedeemSelectors,
  DaimoPayModalSelectors,
  SpendingLimitSelectors as limit,
  PasswordBottomSheetSelectors,
  ReviewOrderSelectors,
  CardAuthenticationSelectors as signIn,
} from './testIds';

const { CARD } = RouteNames;
const SOON = { timeout: 30_000 };
const control = controlWorld(worldUrl);
const password = 'a long enough password';
const [owner] = testWallets.funded.addresses;
const receiver: `0x${string}` = `0x${'77'.repeat(20)}`;
const usdc = cardNetworks.tivra.tokens[0]!;
let count = 0;

afterEach(async () => {
  await control.setScenario('baanx', 'normal');
  await control.setBlocks({ chainId: 59144, blocks: 'instant' });
});

const last = (testID: string) => page.getByTestId(testID).last();

async function openCard(needsCode = false) {
  count += 1;
  const email = `holder-${count}@example.com`;
  const funded = { address: owner, amount: '100', limit: '10' };
  await control.run('baanx', 'addCardholder', { email, password, region: 'international', needsCode, funded });
  await renderFeature(withConfirm({ screens: CARD_SCREENS }), testWallets.funded);
  await Engine.context.RemoteFeatureFlagController.updateRemoteFeatureFlags();
  NavigationHolder.navigation?.navigate(CARD.ROOT, {
    screen: CARD.HOME,
    params: { screen: CARD.AUTHENTICATION },
  } as never);
  await type(signIn.EMAIL_FIELD, email);
  return email;
}

async function signInTo(email: string) {
  await type(signIn.PASSWORD_FIELD, password);
  await press(signIn.VERIFY_ACCOUNT_BUTTON);
  await expect.element(page.getByTestId(CardHomeSelectors.BALANCE), SOON).toHaveTextContent('10');
  return email;
}

async function showCardOfNewAccount() {
  await selectNewAccount();
  const { CardController } = Engine.context;
  CardController.invalidateFetch();
  await CardController.fetchCardHomeData({ force: true });
}

it('signs in with a code, approves exactly the typed limit, and pays until the card is frozen', async () => {
  const email = await openCard(true);
  const leaks = watchForSecrets();
  await type(signIn.PASSWORD_FIELD, 'not this one');
  await press(signIn.VERIFY_ACCOUNT_BUTTON);
  await expect.element(page.getByTestId(signIn.LOGIN_ERROR_TEXT)).toHaveTextContent('not right');
  await expect.element(page.getByTestId(signIn.EMAIL_FIELD)).toHaveValue(email);
  await type(signIn.PASSWORD_FIELD, password);
  await press(signIn.VERIFY_ACCOUNT_BUTTON);
  await type(signIn.OTP_CODE_FIELD, '000000');
  await press(signIn.OTP_CONFIRM_BUTTON);
  await expect.element(page.getByTestId(signIn.OTP_ERROR_TEXT)).toBeVisible();
  await type(signIn.OTP_CODE_FIELD, (await control.run('baanx', 'readCode', { receiver: email })) as string);
  await press(signIn.OTP_CONFIRM_BUTTON);
  await expect.element(page.getByTestId(CardHomeSelectors.BALANCE), SOON).toHaveTextContent('10');

  await press(CardHomeSelectors.LIMIT_ROW);
  await press(limit.SPENDING_LIMIT_ROW);
  for (const [typed, problem] of [
    ['', 'Say how much'],
    ['1,2345678', '6 decimals at most'],
  ] as const) {
    await type(limit.LIMIT_INPUT, typed);
    await button('Set this limit').click();
    await expect.element(page.getByText(problem)).toBeVisible();
  }
  await type(limit.LIMIT_INPUT, '12,345678');
  await button('Set this limit').click();
  await expect.element(page.getByTestId(limit.SPENDING_LIMIT_ROW)).toHaveTextContent('12.345678');
  await press(limit.CONFIRM_BUTTON);
  await page.getByTestId('confirm-button').click(SOON);
  await expect.element(page.getByTestId(CardHomeSelectors.LIMIT_ROW), SOON).toHaveTextContent('12.34567');
  expect(Engine.context.CardController.state.cardHomeData?.primaryFundingAsset?.spendingCap).toBe('12.345678');

  await control.run('baanx', 'purchase', { email, amount: '2.30', merchant: 'Corner Café  Berlin', category: 'FOOD' });
  await press(CardHomeSelectors.FREEZE_SWITCH);
  await expect.element(page.getByText('Virtual · Frozen')).toBeVisible();
  // The screen shows the card as frozen before the issuer has received the request.
  await expect.element(page.getByTestId(CardHomeSelectors.FREEZE_SWITCH).getByRole('switch')).toBeEnabled();
  await control.run('baanx', 'purchase', { email, amount: '3.10', merchant: 'Night Bus  Berlin', category: 'TRAVEL' });
  NavigationHolder.navigation?.navigate(CARD.ROOT, {
    screen: CARD.HOME,
    params: { screen: CARD.TRANSACTIONS },
  } as never);
  await expect.element(page.getByText('Corner Café').last(), SOON).toBeVisible();
  await page.getByText('Night Bus').last().click();
  await expect.element(page.getByText('This purchase was declined')).toBeVisible();
  const details = page.getByTestId('card-transaction-details');
  await expect.element(details).toHaveTextContent('3.10');
  Engine.context.PreferencesController.setPrivacyMode(true);
  await expect.element(details).not.toHaveTextContent('3.10');
  expect(await leaks.find({ password, wrong: 'not this one' })).toEqual([]);
});

it('lets a new cardholder approve a first limit, although the tokens were read from the chain before', async () => {
  const email = 'first-limit@example.com';
  await control.run('baanx', 'addCardholder', { email, password, region: 'international' });
  await renderFeature(withConfirm({ screens: CARD_SCREENS }), testWallets.funded);
  const { CardController, RemoteFeatureFlagController } = Engine.context;
  await RemoteFeatureFlagController.updateRemoteFeatureFlags();
  await CardController.fetchCardHomeData({ force: true });
  NavigationHolder.navigation?.navigate(CARD.ROOT, {
    screen: CARD.HOME,
    params: { screen: CARD.SPENDING_LIMIT, params: { flow: 'onboarding' } },
  } as never);
  await CardController.initiateAuth({ country: 'DE' });
  await CardController.submitCredentials({ type: 'email_password', email, password });
  await press(limit.SPENDING_LIMIT_ROW);
  await type(limit.LIMIT_INPUT, '60');
  await button('Set this limit').click();
  await control.setBlocks({ chainId: 59144, blocks: 'manual' });
  await press(limit.CONFIRM_BUTTON);
  await page.getByTestId('confirm-button').click(SOON);
  await expect.element(page.getByText(/You can leave this page/), SOON).toBeVisible();
  NavigationHolder.navigation?.navigate(CARD.ROOT, { screen: CARD.HOME, params: { screen: CARD.HOME } } as never);
  const waiting = page.getByTestId(CardHomeSelectors.WAITING_APPROVAL);
  await expect.element(waiting, SOON).toHaveTextContent('60 ');
  await expect.element(page.getByTestId(CardHomeSelectors.ENABLE_CARD_BUTTON)).not.toBeInTheDocument();
  await control.setBlocks({ chainId: 59144, blocks: 'instant' });
  await expect.element(page.getByTestId(CardHomeSelectors.LIMIT_ROW), SOON).toHaveTextContent('60 ');
  await expect.element(waiting).not.toBeInTheDocument();
});

it('approves a new choice even if the last one was not reported to the issuer yet', async () => {
  await signInTo(await openCard());
  const setLimit = async (amount: string) => {
    await press(limit.SPENDING_LIMIT_ROW);
    await type(limit.LIMIT_INPUT, amount);
    await button('Set this limit').click();
    await press(limit.CONFIRM_BUTTON);
    await page.getByTestId('confirm-button').click(SOON);
  };
  await press(CardHomeSelectors.LIMIT_ROW);
  await control.setScenario('baanx', 'failing', { only: '/post-approval' });
  await setLimit('25.5');
  await expect.element(page.getByText(/hasn't confirmed it yet/), SOON).toBeVisible();
  // A user who has approved too much can lower the limit without waiting for the issuer.
  await setLimit('2');
  await expect.element(page.getByText(/hasn't confirmed it yet/), SOON).toBeVisible();
  await control.setScenario('baanx', 'normal');
  await setLimit('3');
  await expect.element(page.getByTestId(CardHomeSelectors.LIMIT_ROW), SOON).toHaveTextContent('3 USDC');

  // An approval that the issuer refuses for good does not block another token, which can also be chosen from the
  // card's home.
  await control.setScenario('baanx', 'empty', { only: '/post-approval' });
  await press(CardHomeSelectors.LIMIT_ROW);
  await setLimit('4');
  await expect.element(page.getByText(/didn't accept your approval \(4 USDC\)/), SOON).toBeVisible();
  await button('Back').click();
  await press(CardHomeSelectors.FUNDING_SOURCE);
  await page.getByText('USDT on Tivra').click();
  await expectRoute(CARD.SPENDING_LIMIT);
  await setLimit('5');
  await expect.element(page.getByText(/didn't accept your approval \(5 USDT\)/), SOON).toBeVisible();
});

it('pays first from a token that was chosen for that and needed an approval before', async () => {
  const email = await signInTo(await openCard());
  const usdt = cardNetworks.tivra.tokens.find(({ symbol }) => symbol === 'USDT')!;
  await mintToken(connect(59144), { address: usdt.address, to: owner, amount: 50_000_000n });
  await press(CardHomeSelectors.FUNDING_SOURCE);
  await expect.element(page.getByText(/Press one to put it first/)).toBeVisible();
  await page.getByText('USDT on Tivra').click();
  await press(limit.SPENDING_LIMIT_ROW);
  await type(limit.LIMIT_INPUT, '20');
  await button('Set this limit').click();
  await press(limit.CONFIRM_BUTTON);
  await page.getByTestId('confirm-button').click(SOON);
  await expect.element(page.getByTestId(CardHomeSelectors.FUNDING_SOURCE), SOON).toHaveTextContent('USDT on Tivra');
  const purchase = await control.run('baanx', 'purchase', { email, amount: '3', merchant: 'Shop', category: 'MISC' });
  expect(JSON.stringify(purchase)).toMatch(/usdt/i);
});

it('asks again for a limit that another phone has lowered since its approval', async () => {
  await signInTo(await openCard());
  await press(CardHomeSelectors.LIMIT_ROW);
  await press(limit.SPENDING_LIMIT_ROW);
  await type(limit.LIMIT_INPUT, '25.5');
  await button('Set this limit').click();
  await control.setScenario('baanx', 'failing', { only: '/post-approval' });
  await press(limit.CONFIRM_BUTTON);
  await page.getByTestId('confirm-button').click(SOON);
  await expect.element(page.getByText(/hasn't confirmed it yet/), SOON).toBeVisible();
  await control.setScenario('baanx', 'normal');

  const tivra = connect(59144);
  const approval = { abi: erc20Abi, functionName: 'approve', args: [cardContracts.global, 2_000_000n] } as const;
  await tivra.impersonateAccount({ address: owner });
  const hash = await tivra.writeContract({ ...approval, address: usdc.address, account: owner, chain: null });
  await tivra.waitForTransactionReceipt({ hash });
  await press(limit.CONFIRM_BUTTON);
  await page.getByTestId('confirm-button').click(SOON);
  await expect.element(page.getByText('The new limit holds'), SOON).toBeVisible();
  await expect.element(page.getByText('Up to 25.5 USDC').last(), SOON).toBeVisible();
  await expect.element(page.getByTestId(CardHomeSelectors.LIMIT_ROW), SOON).toHaveTextContent('25.5 USDC');
});

it('shows the limit that another phone has set while the home of the card was open', async () => {
  await signInTo(await openCard());
  const tivra = connect(59144);
  const approval = { abi: erc20Abi, functionName: 'approve', args: [cardContracts.global, 7_000_000n] } as const;
  await tivra.impersonateAccount({ address: owner });
  const hash = await tivra.writeContract({ ...approval, address: usdc.address, account: owner, chain: null });
  await tivra.waitForTransactionReceipt({ hash });
  await press(CardHomeSelectors.LIMIT_ROW);
  await expect.element(page.getByText('This replaces the 7 USDC now left'), SOON).toBeVisible();
  await expect.element(page.getByTestId(limit.SPENDING_LIMIT_ROW)).toHaveTextContent('Up to 7 USDC');
});

it('can be left while a new limit waits for the chain, and then names the pending amount', async () => {
  await signInTo(await openCard());
  const chooseLimit = async (amount: string) => {
    await press(CardHomeSelectors.LIMIT_ROW);
    await press(limit.SPENDING_LIMIT_ROW);
    await type(limit.LIMIT_INPUT, amount);
    await button('Set this limit').click();
    await press(limit.CONFIRM_BUTTON);
  };
  await control.setBlocks({ chainId: 59144, blocks: 'manual' });
  await chooseLimit('25.5');
  await page.getByTestId('confirm-button').click(SOON);
  await expect.element(page.getByText(/You can leave this page/), SOON).toBeVisible();
  await button('Back').click();
  await chooseLimit('2');
  const waiting = page.getByText(/approval \(25\.5 USDC\) is still on its way/);
  await expect.element(waiting, SOON).toBeVisible();
  await control.setScenario('baanx', 'failing', { only: '/post-approval' });
  await control.setBlocks({ chainId: 59144, blocks: 'instant' });
  const unreported = page.getByText(/approval \(25\.5 USDC\) is there/);
  await expect.element(unreported, SOON).toBeVisible();
  await control.setScenario('baanx', 'normal');
  await finishSpendingDelegation();
  await expect.element(unreported).not.toBeInTheDocument();
  await button('Back').click();
  await expect.element(page.getByTestId(CardHomeSelectors.LIMIT_ROW), SOON).toHaveTextContent('25.5 USDC');
});

it('offers to raise a limit that is nearly used up, and then has nothing to spend, whatever the account holds', async () => {
  const email = await signInTo(await openCard());
  const { AccountsController, AssetsController, CardController, NetworkEnablementController, TokensController } =
    Engine.context;
  NetworkEnablementController.enableNetwork('0xe708');
  await TokensController.addToken({ ...usdc, networkClientId: 'tivra-mainnet' });
  const account = AccountsController.getAccountByAddress(owner)!;
  await AssetsController.getAssets([account], { chainIds: ['eip155:59144'], forceUpdate: true });
  const buy = async (amount: string) => {
    await control.run('baanx', 'purchase', { email, amount, merchant: 'Shop', category: 'MISC' });
    CardController.invalidateFetch();
    await CardController.fetchCardHomeData({ force: true });
  };
  await buy('9');
  await buy('2');
  await page.getByTestId(CardHomeSelectors.RAISE_LIMIT_BUTTON).click(SOON);
  await expectRoute(CARD.SPENDING_LIMIT);
  await button('Back').click();
  await page.getByTestId(CardHomeSelectors.VIEW_ALL).click(SOON);
  await expect.element(page.getByText(/Declined · Spending limit reached/).last(), SOON).toBeVisible();
  await button('Back').last().click();
  await buy('1');
  await press(CardHomeSelectors.FUNDING_SOURCE);
  await expect.element(last('card-asset-USDC-eip155:59144-off'), SOON).toHaveTextContent(/[1-9]\d* USDC/);
  await expect.element(page.getByTestId(CardHomeSelectors.BALANCE)).toHaveTextContent(/^\D*0(\.0+)?\D*$/);
  NavigationHolder.navigation?.goBack();

  // The new limit applies to the same account.
  await showCardOfNewAccount();
  await press(CardHomeSelectors.LIMIT_ROW);
  await expect.element(page.getByTestId(limit.ACCOUNT_ROW), SOON).toHaveTextContent(renderShortAddress(owner));
});

it('leads from the warning about the limit to the limit, even if the account has less than is left of it', async () => {
  const email = await signInTo(await openCard());
  await control.run('baanx', 'purchase', { email, amount: '9', merchant: 'Shop', category: 'MISC' });
  const tivra = connect(59144);
  const dollar = { address: usdc.address, abi: erc20Abi } as const;
  const held = await tivra.readContract({ ...dollar, functionName: 'balanceOf', args: [owner] });
  await tivra.impersonateAccount({ address: owner });
  const payment = { ...dollar, functionName: 'transfer', args: [receiver, held - 500_000n] } as const;
  const hash = await tivra.writeContract({ ...payment, account: owner, chain: null });
  await tivra.waitForTransactionReceipt({ hash });
  const { CardController } = Engine.context;
  CardController.invalidateFetch();
  await CardController.fetchCardHomeData({ force: true });
  await expect.element(page.getByTestId(CardHomeSelectors.RAISE_LIMIT_BUTTON)).not.toBeInTheDocument();
  await page.getByTestId('card-alert-close_to_spending_limit').getByRole('button').first().click(SOON);
  await expectRoute(CARD.SPENDING_LIMIT);
});

it('opens the limit of the account that was chosen, and not that of another with the same token', async () => {
  await signInTo(await openCard());
  await showCardOfNewAccount();
  await press(CardHomeSelectors.FUNDING_SOURCE);
  await press('card-asset-USDC-eip155:59144-off');
  await expect.element(page.getByTestId(limit.ACCOUNT_ROW), SOON).toBeVisible();
  await expect.element(page.getByTestId(limit.ACCOUNT_ROW)).not.toHaveTextContent(renderShortAddress(owner));
});

it.each(['this', 'another'])(
  'continues an application from %s phone in the country of the applicant',
  async (phone) => {
    await control.setScenario('geolocation', phone === 'this' ? 'normal' : 'new-zealand');
    onTestFinished(() => void control.setScenario('geolocation', 'normal'));
    await renderFeature({ screens: CARD_SCREENS }, testWallets.funded);
    const { CardController, GeolocationController } = Engine.context;
    await GeolocationController.getGeolocation();
    if (phone === 'this') await CardController.setSelectedCountry('NZ', 'immersve');
    NavigationHolder.navigation?.navigate(CARD.ROOT, {
      screen: CARD.HOME,
      params: { screen: CARD.AUTHENTICATION },
    } as never);
    await press(signIn.UK_LOCATION_BOX);
    await press(signIn.VERIFY_ACCOUNT_BUTTON);
    await expect.poll(() => CardController.state.isAuthenticated, SOON).toBe(true);
    expect(CardController.state.selectedCountry).toBe('NZ');
  },
);

it("shows the card's details only to its owner, and forgets them when the owner leaves", async () => {
  await signInTo(await openCard());
  await press(CardHomeSelectors.DETAILS_BUTTON);
  await type(PasswordBottomSheetSelectors.PASSWORD_INPUT, 'somebody else');
  await press(PasswordBottomSheetSelectors.CONFIRM_BUTTON);
  await expect.element(page.getByText(/password is/i)).toBeVisible();
  await type(PasswordBottomSheetSelectors.PASSWORD_INPUT, testWallets.funded.password);
  await press(PasswordBottomSheetSelectors.CONFIRM_BUTTON);
  const picture = page.getByTestId(CardHomeSelectors.DETAILS_IMAGE);
  await expect.element(picture, SOON).toBeInTheDocument();
  // A picture that the phone loads by its address would be stored on disk.
  await expect.poll(() => picture.element().querySelector('img')?.src).toMatch(/^data:image/);
  await press(CardHomeSelectors.CASHBACK_ROW);
  await expect.element(page.getByTestId(CashbackSelectors.WITHDRAW_BUTTON)).toBeEnabled();
  const terms = page.getByTestId(CashbackSelectors.DETAILS_CARD);
  await expect.element(terms).toHaveTextContent('12.34');
  Engine.context.PreferencesController.setPrivacyMode(true);
  await expect.element(terms).not.toHaveTextContent('12.34');
  await press(CashbackSelectors.WITHDRAW_BUTTON);
  await expect.element(page.getByText(/on their way/)).toBeVisible();
  await expect.element(page.getByTestId(CashbackSelectors.WITHDRAW_BUTTON)).toBeDisabled();
  NavigationHolder.navigation?.goBack();
  await expect.element(page.getByTestId(CardHomeSelectors.DETAILS_BUTTON)).toHaveTextContent('Show details');
});

/** Opens the page of the credit, of which there are 5 dollars. */
async function openCredit() {
  await press(CardHomeSelectors.CREDIT_ROW);
  await expect.element(page.getByTestId(CreditRedeemSelectors.WITHDRAW_BUTTON)).toBeEnabled();
}
const creditBalance = async () => (await Engine.context.CardController.getCreditWallet()).balance;

it('finds out whether a payout without an answer went through, and offers no other one before', async () => {
  const received = () =>
    connect(59144).readContract({ ...usdc, abi: erc20Abi, functionName: 'balanceOf', args: [owner] });
  await signInTo(await openCard());
  const before = await received();
  await openCredit();
  await control.setScenario('baanx', 'down', { only: '/withdrawals' });
  await press(CreditRedeemSelectors.WITHDRAW_BUTTON);
  await expect.element(page.getByText(strings('card.redeem.unconfirmed')), SOON).toBeVisible();
  await expect.element(page.getByTestId(CreditRedeemSelectors.WITHDRAW_BUTTON)).toBeDisabled();
  expect([await creditBalance(), await received()]).toEqual(['5', before]);
  // The request reaches the issuer after the wallet has given up.
  await control.setScenario('baanx', 'normal');
  await Engine.context.CardController.withdrawCredit({ amount: '5' });
  await expect.element(page.getByText(strings('card.redeem.withdrawn')), SOON).toBeVisible();
  await expect.element(page.getByTestId(CreditRedeemSelectors.BALANCE_TITLE)).toHaveTextContent(/^0/);
  await expect.poll(received).toBe(before + 5_000_000n);

  NavigationHolder.navigation?.goBack();
  await press(CardHomeSelectors.CASHBACK_ROW);
  await expect.element(page.getByTestId(CashbackSelectors.WITHDRAW_BUTTON)).toBeEnabled();
  await control.setScenario('baanx', 'answer-lost', { only: '/withdrawals' });
  await press(CashbackSelectors.WITHDRAW_BUTTON);
  await expect.element(page.getByTestId(CashbackSelectors.BALANCE_TITLE), SOON).toHaveTextContent(/^0/);
  await expect.element(page.getByText(strings('card.redeem.withdrawn')).last()).toBeVisible();
  await expect.poll(received).toBe(before + 17_340_000n);
});

it.each([
  ['says that nothing was withdrawn when the balance is as before', undefined, 'not_withdrawn'],
  ['does not guess when the balance has changed otherwise', '2', 'unclear'],
] as const)('after a payout whose answer never came, %s', async (_name, taken, text) => {
  await signInTo(await openCard());
  await openCredit();
  await control.setScenario('baanx', 'down', { only: '/withdrawals' });
  await press(CreditRedeemSelectors.WITHDRAW_BUTTON);
  await expect.element(page.getByText(strings('card.redeem.unconfirmed')), SOON).toBeVisible();
  await control.setScenario('baanx', 'normal');
  const { CardController } = Engine.context;
  if (taken) await CardController.withdrawCredit({ amount: taken });
  CardController.setOpenPayout('credit', { amount: '5', requestedAt: Date.now() - 60_000 });
  await expect.element(page.getByText(strings(`card.redeem.${text}`)), SOON).toBeVisible();
  await press(CreditRedeemSelectors.WITHDRAW_BUTTON);
  await expect.element(page.getByText(/on their way/)).toBeVisible();
  expect(await creditBalance()).toBe('0');
});

it('does not withdraw an amount that another phone has withdrawn since it was shown', async () => {
  await signInTo(await openCard());
  await openCredit();
  await Engine.context.CardController.withdrawCredit({ amount: '5' });
  await press(CreditRedeemSelectors.WITHDRAW_BUTTON);
  await expect.element(page.getByText(strings('card.redeem.not_withdrawn'))).toBeVisible();
  await expect.element(page.getByTestId(CreditRedeemSelectors.WITHDRAW_BUTTON)).toBeDisabled();
});

it('also withdraws the cashback that was earned since the amount was shown', async () => {
  const email = await signInTo(await openCard());
  await press(CardHomeSelectors.CASHBACK_ROW);
  await expect.element(page.getByTestId(CashbackSelectors.WITHDRAW_BUTTON)).toBeEnabled();
  await control.run('baanx', 'purchase', { email, amount: '10', merchant: 'Shop', category: 'MISC' });
  await press(CashbackSelectors.WITHDRAW_BUTTON);
  await expect.element(page.getByText(/^12\.44 .* on their way/)).toBeVisible();
  expect((await Engine.context.CardController.getCashbackWallet()).balance).toBe('0');
});

it('keeps the known card while its issuer is silent, and opens the sign-in when the session has ended', async () => {
  const email = await signInTo(await openCard());
  await control.setScenario('baanx', 'down');
  await Engine.context.CardController.fetchCardHomeData({ force: true });
  await expect.element(page.getByTestId(CardHomeSelectors.OLD_DATA)).toBeVisible();
  await expect.element(page.getByTestId(CardHomeSelectors.BALANCE)).toHaveTextContent('10');
  await control.setScenario('baanx', 'normal');
  await control.run('baanx', 'expireSession', { email, isRevoked: true });
  await Engine.context.CardController.fetchCardHomeData({ force: true });
  await expect.element(page.getByTestId(CardHomeSelectors.SIGN_IN_BUTTON), SOON).toBeVisible();
  await expect.element(page.getByTestId(CardHomeSelectors.DETAILS_BUTTON)).not.toBeInTheDocument();
  await expect.element(page.getByText(strings('card.transactions.recent'))).not.toBeInTheDocument();
});

it.each([
  ['a payout', CardHomeSelectors.CASHBACK_ROW, CashbackSelectors.WITHDRAW_BUTTON],
  ['an order', CardHomeSelectors.ORDER_ROW, ChooseYourCardSelectors.CONTINUE_BUTTON],
  ['a limit', CardHomeSelectors.LIMIT_ROW, limit.CONFIRM_BUTTON],
])('asks for %s that the user signs in again if the session has ended meanwhile', async (_name, row, next) => {
  const email = await signInTo(await openCard());
  await press(row);
  await expect.element(last(next), SOON).toBeEnabled();
  await control.run('baanx', 'expireSession', { email, isRevoked: true });
  await press(next);
  await Engine.context.CardController.fetchCardHomeData({ force: true });
  await expect.element(page.getByText(strings('card.card_authentication.prompt')), SOON).toBeVisible();
});

it('offers trades only for tokens that the product itself lists, whatever the issuer says', async () => {
  await signInTo(await openCard());
  await press(CardHomeSelectors.ADD_FUNDS_BUTTON);
  const swap = page.getByTestId(CardHomeSelectors.FUND_BY_SWAP);
  await expect.element(swap, SOON).toBeVisible();
  const { RemoteFeatureFlagController } = Engine.context;
  const { cardFeature } = RemoteFeatureFlagController.state.remoteFeatureFlags;
  RemoteFeatureFlagController.setFlagOverride('cardFeature', { ...(cardFeature as object), chains: {} });
  await expect.element(swap, SOON).not.toBeInTheDocument();
  await expect.element(page.getByTestId(CardHomeSelectors.FUND_WITH_CASH)).toBeVisible();
});

it('brings bought tokens to the account that the card spends from, whichever account is selected', async () => {
  await signInTo(await openCard());
  await showCardOfNewAccount();
  const { AccountsController } = Engine.context;
  expect(AccountsController.getSelectedAccount().address).not.toBe(owner);
  await press(CardHomeSelectors.ADD_FUNDS_BUTTON);
  await press(CardHomeSelectors.FUND_WITH_CASH);
  await expect.poll(() => AccountsController.getSelectedAccount().address, SOON).toBe(owner);
});

it('can be frozen while outside services are switched off', async () => {
  const email = await signInTo(await openCard());
  ReduxService.store.dispatch(toggleBasicFunctionality(false));
  await expect.element(page.getByTestId('card-switched-off')).toBeVisible();
  expect(selectIsCardOffered(ReduxService.store.getState())).toBe(true);
  await press(CardHomeSelectors.FREEZE_SWITCH);
  const buy = () => control.run('baanx', 'purchase', { email, amount: '1', merchant: 'Shop', category: 'MISC' });
  await expect.poll(buy, SOON).toMatchObject({ status: 'DECLINED' });
});

it('orders one metal card however often the payment page is left, and needs the money on chain', async () => {
  await signInTo(await openCard());
  await press(CardHomeSelectors.ORDER_ROW);
  const pay = async () => {
    await button('Order the metal card').click();
    await press(ReviewOrderSelectors.PAY_BUTTON);
    await expect.element(page.getByTestId(DaimoPayModalSelectors.WEBVIEW)).toBeVisible();
  };
  await control.setScenario('baanx', 'down', { only: '/v1/order' });
  await button('Order the metal card').click();
  await press(ReviewOrderSelectors.PAY_BUTTON);
  await expect.element(page.getByText(strings('card.card_authentication.errors.network_error')), SOON).toBeVisible();
  await control.setScenario('baanx', 'normal');
  NavigationHolder.navigation?.goBack();
  await pay();
  await press(DaimoPayModalSelectors.CLOSE_BUTTON);
  await expectRoute(CARD.REVIEW_ORDER);
  NavigationHolder.navigation?.goBack();
  await pay();
  await expect.poll(() => control.run('daimo-pay', 'pay', {}), SOON).toBe(1);
  await expectRoute(CARD.ORDER_COMPLETED);
  NavigationHolder.navigation?.goBack();
  await expect.element(page.getByText('Metal', { exact: true }), SOON).toBeVisible();
});

it.each(['arrived', 'left'])('warns before another payment if an order ended before its first %s', async (moment) => {
  await signInTo(await openCard());
  const { CardController, NetworkController, TransactionController } = Engine.context;
  const order = await getCardSDK().createOrder();
  CardController.setOpenOrder(order);
  // The user's own address was copied too.
  for (const copied of [owner, receiver]) noteReceiver(copied);
  expect(CardController.openOrder?.receivers).toMatchObject([{ address: receiver }]);
  const pay = async () => {
    const { result } = await TransactionController.addTransaction(
      { from: owner, to: receiver, value: '0x1' },
      { networkClientId: NetworkController.findNetworkClientIdByChainId('0x1'), requireApproval: false },
    );
    await result;
  };
  if (moment === 'arrived') await pay();
  await press(CardHomeSelectors.ORDER_ROW);
  await button('Order the metal card').click();
  const onItsWay = page.getByTestId(ReviewOrderSelectors.PAYMENT_ON_ITS_WAY);
  if (moment === 'arrived') {
    await expect.element(onItsWay, SOON).toBeVisible();
    const [payment] = TransactionController.state.transactions;
    // The app was closed before a device had signed the payment.
    const unsigned = { ...payment!, status: 'approved', isAwaitingSigner: true } as const;
    TransactionController.updateTransaction(unsigned, 'Card.test');
    await expect.element(onItsWay).toHaveTextContent(strings('transactions.not_sent'));
    TransactionController.updateTransaction(payment!, 'Card.test');
  }
  const ended = vi.spyOn(getCardSDK(), 'getOrderStatus').mockResolvedValue({ ...order, status: 'EXPIRED' });
  onTestFinished(() => ended.mockRestore());
  if (moment === 'left') {
    await expect.poll(() => CardController.openOrder?.status, SOON).not.toBe(order.status);
    await pay();
  }
  const paidTooLate = page.getByText(strings('card.review_order.paid_too_late'));
  await expect.element(paidTooLate, SOON).toBeVisible();
  NavigationHolder.navigation?.goBack();
  await expect.element(paidTooLate).not.toBeInTheDocument();
  await button('Order the metal card').click();
  await expect.element(paidTooLate).toBeVisible();
  await press(ReviewOrderSelectors.PAY_BUTTON);
  await expect.element(page.getByTestId(DaimoPayModalSelectors.WEBVIEW)).toBeVisible();
  expect(CardController.openOrder).toMatchObject({ orderId: expect.not.stringMatching(order.orderId) });
  await press(DaimoPayModalSelectors.CLOSE_BUTTON);
  await expect.element(paidTooLate).not.toBeInTheDocument();
});
