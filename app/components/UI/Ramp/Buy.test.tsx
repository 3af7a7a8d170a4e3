import { wait } from '@nembra/controller-host';
import { SolScope } from '@nembra/primitives';
import { controlWorld } from 'local-world/control';
import { testWallets } from 'local-world/wallets';
import { expect, it, onTestFinished, vi } from 'vitest';
import { page } from 'vitest/browser';
import { RAMP_ORDER_SCREENS } from '~/components/UI/RampOrders/routes';
import { EngineHolder } from '~/core/Engine/holder';
import { EngineService } from '~/core/EngineService';
import { ReduxService } from '~/core/redux/ReduxService';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { phoneBrowser } from '~/platform/phone-browser';
import { expectRoute } from '~/test/currentRoute';
import { button, press, type } from '~/test/gestures';
import { renderFeature } from '~/test/renderFeature';
import { selectNewAccount } from '~/test/selectNewAccount';
import { watchForSecrets } from '~/test/watchForSecrets';
import { worldUrl } from '~/test/worldUrl';
import { alerts } from '~/util/alert';
import { goToBuy } from './goToBuy';
import { RAMP_SURFACE, startHeadlessBuy } from './headless/sessions';
import { createBankDetailsNavDetails } from './native/placeNativeOrder';
import {
  ENTER_ADDRESS_TEST_IDS as address,
  EnterEmailSelectorsIDs as email,
  OtpCodeSelectorsIDs as otp,
  BASIC_INFO_TEST_IDS as person,
  ORDER_PROCESSING_TEST_IDS as processing,
  VerifyIdentitySelectorsIDs as verify,
} from './native/testIds';
import { RampsBootstrap } from './RampsBootstrap';
import { RAMP_ROOT_SCREENS, RAMP_SCREENS, RAMP_SHEETS } from './routes';
import { BUILD_QUOTE_TEST_IDS as amount, paymentMethodTestId } from './testIds';

const control = controlWorld(worldUrl);
const { RAMP } = RouteNames;
const LUSD = 'eip155:1/erc20:0x9cfD2b89CB80a7421d33C562c89Ce9f8B3E87259';
const ME = 'ada@example.com';

async function start() {
  const app = await renderFeature(
    {
      screens: { ...RAMP_SCREENS, ...RAMP_ORDER_SCREENS },
      rootScreens: RAMP_ROOT_SCREENS,
      sheets: RAMP_SHEETS,
      hosts: <RampsBootstrap />,
    },
    testWallets.new,
  );
  const ramps = EngineHolder.context.RampsController;
  await vi.waitFor(() => expect(ramps.state.tokens.data?.allTokens.length).toBeGreaterThan(0), 30_000);
  return { ...app, ramps };
}

/** Starts a purchase by bank transfer and continues to the provider's next question. */
async function buyByTransfer(): Promise<void> {
  await goToBuy({ assetId: LUSD, amount: 100 });
  await expect.element(page.getByText('Powered by Transak')).toBeVisible();
  await press(amount.PAYMENT_PILL);
  await press(paymentMethodTestId('/payments/bank-transfer'));
  await expect.element(page.getByTestId(amount.PAYMENT_PILL)).toHaveTextContent('Bank transfer');
  await expect.element(page.getByTestId(amount.CONTINUE_BUTTON)).toBeEnabled();
  await press(amount.CONTINUE_BUTTON);
}

it('buys by bank transfer with an empty wallet, stores no personal data, and does not ask again', async () => {
  const { ramps } = await start();
  const leaks = watchForSecrets();
  await buyByTransfer();
  await press(verify.CONTINUE_BUTTON);
  await type(email.EMAIL_INPUT, ME);
  await press(email.SEND_EMAIL_BUTTON);
  await type(otp.OTP_CODE_INPUT, '000000');
  await expect.element(page.getByText('The code is not valid')).toBeVisible();
  expect(JSON.stringify(NavigationHolder.navigation?.getRootState())).not.toContain(ME);
  const code = (await control.run('transak', 'readCode', { email: ME })) as string;
  await control.setScenario('transak', 'down');
  await type(otp.OTP_CODE_INPUT, code);
  await expect.element(page.getByText(/^No connection/)).toBeVisible();
  await control.setScenario('transak', 'normal');
  await press(otp.SUBMIT_BUTTON);

  await type(person.FIRST_NAME_INPUT, 'Ada');
  await type(person.LAST_NAME_INPUT, 'Lovelace');
  await type(person.PHONE_INPUT, '5550100');
  await press(person.DATE_OF_BIRTH_INPUT);
  await page.getByLabelText('Choose the day').fill('1990-05-31');
  await page
    .getByLabelText('Choose the day')
    .element()
    .dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }));
  await type(person.SSN_INPUT, '123-45-6789');
  await press(person.CONTINUE_BUTTON);
  await expect.element(page.getByText(/belongs to the account of o\*\*\*r@example\.com/)).toBeVisible();
  await type(person.PHONE_INPUT, '4155550123');
  await press(person.CONTINUE_BUTTON);

  await type(address.ADDRESS_LINE_1_INPUT, '12 Analytical Row');
  await type(address.CITY_INPUT, 'New York');
  await type(address.POSTAL_CODE_INPUT, '10001');
  await press(address.CONTINUE_BUTTON);
  await expectRoute(RAMP.ADDITIONAL_VERIFICATION);
  await control.run('transak', 'decideIdentity', { email: ME, isApproved: true });
  await button('Back').click();

  await press(amount.CONTINUE_BUTTON);
  await expect.element(page.getByText('DE02120300000000202051')).toBeVisible();
  const [order] = ramps.state.orders;
  expect(order).toMatchObject({
    walletAddress: expect.stringMatching(new RegExp(testWallets.new.addresses[0], 'i')),
    fiatAmount: 100,
  });
  await control.setScenario('transak', 'down');
  await button('I have sent it').click();
  await expect.element(page.getByText(/^No connection/)).toBeVisible();
  await control.setScenario('transak', 'normal');
  await button('I have sent it').click();
  await expectRoute(RAMP.ORDER_PROCESSING);
  const secrets = {
    code,
    ssn: '123-45-6789',
    birth: '31-05-1990',
    iban: 'DE02120300000000202051',
    street: 'Analytical Row',
    email: ME,
  };
  expect(await leaks.find(secrets)).toEqual([]);

  await press(processing.MAIN_ACTION_BUTTON);
  await expectRoute(RouteNames.WALLET_VIEW);
  await buyByTransfer();
  await expect.element(button('Not now')).toBeVisible();
  // A lock clears alerts in the same way.
  alerts.clear();
  await expect.element(page.getByTestId(amount.CONTINUE_BUTTON)).toBeEnabled();
  await press(amount.CONTINUE_BUTTON);
  // Opening the bank details again would ask for a second payment.
  await button('Open it').click();
  await expectRoute(RAMP.ORDER_PROCESSING);

  for (const step of ['receiveTransfer', 'move'] as const) {
    await control.run('on-ramp', step, { code: order!.providerOrderId });
  }
  await expect.element(page.getByText('They are in your wallet.'), { timeout: 60_000 }).toBeVisible();
}, 180_000);

it('tells the buying feature once that the user has left, by going back or by a lock', async () => {
  const { ramps } = await start();
  const [walletAddress] = testWallets.new.addresses;
  const { success } = await ramps.getQuotes({
    assetId: LUSD,
    amount: 100,
    walletAddress,
    providers: ['/providers/paylane'],
    paymentMethods: ['/payments/debit-credit-card'],
  });
  const heard: string[] = [];
  const begin = async () => {
    startHeadlessBuy(
      { quote: success[0]!, assetId: LUSD, amount: 100, rampSurface: RAMP_SURFACE.PERPS },
      {
        onOrderCreated: (orderId) => heard.push(orderId),
        onError: ({ message }) => heard.push(message),
        onClose: ({ reason }) => heard.push(reason),
      },
    );
    await expectRoute(RAMP.CHECKOUT);
  };
  await begin();
  await button('Back').click();
  await expectRoute(RouteNames.WALLET_VIEW);
  expect(heard).toEqual(['user_dismissed']);
  await begin();
  NavigationHolder.navigation?.reset({ routes: [{ name: RouteNames.ONBOARDING.LOGIN }] });
  await expect.poll(() => heard).toEqual(['user_dismissed', 'user_dismissed']);
});

it('opens the token and the amount of a link that has started the app', async () => {
  await renderFeature({ screens: RAMP_SCREENS, sheets: RAMP_SHEETS, hosts: <RampsBootstrap /> }, testWallets.new);
  await goToBuy({ assetId: LUSD, amount: 60 });
  await expectRoute(RAMP.AMOUNT_INPUT);
  await expect.element(page.getByTestId(amount.AMOUNT_INPUT)).toHaveTextContent('$60');
});

it("for a link's token on a network that the wallet lacks, offers to add the network first", async () => {
  const { ramps } = await start();
  EngineHolder.context.NetworkController.removeNetwork('0x89');
  EngineService.flushState();
  await goToBuy({ assetId: 'eip155:137/slip44:966', amount: 60 });
  await press('approve-network-approve-button');
  await press('close-network-button');
  await expectRoute(RAMP.AMOUNT_INPUT);
  expect(ramps.state.tokens.selected?.chainId).toBe('eip155:137');
  await expect.element(page.getByTestId(amount.AMOUNT_INPUT)).toHaveTextContent('$60');
});

it('says that the selected account cannot receive a coin of another kind of chain', async () => {
  const send = globalThis.fetch;
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (...request) => {
    const answer = await send(...request);
    // The local providers sell nothing on Solana.
    return answer.url.includes('/on-ramp/')
      ? new Response((await answer.text()).replaceAll('eip155:137', SolScope.Mainnet), answer)
      : answer;
  });
  onTestFinished(() => void vi.restoreAllMocks());
  await start();
  await selectNewAccount();
  EngineService.flushState();
  await goToBuy({ assetId: `${SolScope.Mainnet}/slip44:966`, amount: 100 });
  await expect.element(page.getByTestId(amount.ACCOUNT_PICKER)).toHaveTextContent('No account on this network');
});

it.each([
  { outcome: 'shows the order', hasLeft: false, route: RAMP.RAMPS_ORDER_DETAILS },
  { outcome: 'leaves the home in place if the user has gone back to it', hasLeft: true, route: RouteNames.WALLET_VIEW },
])("$outcome after a payment in the phone's browser, which was then closed", async ({ hasLeft, route }) => {
  const { ramps } = await start();
  const getOrder = ramps.getOrder.bind(ramps);
  vi.spyOn(ramps, 'getOrder').mockImplementation(async (...asked) => {
    if (hasLeft) NavigationHolder.navigation?.goBack();
    return getOrder(...asked);
  });
  await vi.waitFor(() => expect(ramps.state.providers.data).not.toHaveLength(0), 30_000);
  ramps.setSelectedProvider('/providers/tollgate');
  vi.spyOn(phoneBrowser, 'openUntilReturn').mockImplementationOnce(async (url) => {
    await control.run('on-ramp', 'pay', { code: new URL(url).pathname.split('/').at(-1)! });
    return { type: 'closed' };
  });
  onTestFinished(() => void vi.restoreAllMocks());
  await goToBuy({ assetId: LUSD, amount: 100 });
  await expect.element(page.getByText('Powered by Tollgate')).toBeVisible();
  await expect.element(page.getByTestId(amount.CONTINUE_BUTTON)).toBeEnabled();
  await press(amount.CONTINUE_BUTTON);
  await expect.poll(() => ReduxService.store.getState().user.protectWalletModalVisible).toBe(true);
  await expectRoute(route);
});

it.each([
  { case: 'nothing is offered where the user lives', place: 'AQ', delay: 0, notice: 'Not available in your region' },
  // The screen to buy has opened before the answer.
  { case: 'that is found out late', place: 'AQ', delay: 3_000, notice: 'Not available in your region' },
  { case: 'the region cannot be found', place: '', delay: 3_000, notice: 'Where are you?' },
])('says so if $case', async ({ place, delay, notice }) => {
  const send = globalThis.fetch;
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (...request) => {
    const answer = await send(...request);
    if (!answer.url.includes('/on-ramp/geolocation')) return answer;
    await wait(delay);
    return new Response(place);
  });
  onTestFinished(() => void vi.restoreAllMocks());
  await renderFeature({ screens: RAMP_SCREENS, sheets: RAMP_SHEETS }, testWallets.new);
  await goToBuy();
  await expect.element(page.getByText(notice)).toBeVisible();
});

it('says that the services do not answer, before the region is known, and tries again', async () => {
  await control.setScenario('on-ramp', 'down');
  onTestFinished(async () => void (await control.setScenario('on-ramp', 'normal')));
  await renderFeature({ screens: RAMP_SCREENS, sheets: RAMP_SHEETS }, testWallets.new);
  await goToBuy();
  const again = button('Try again');
  await expect.element(again).toBeVisible();
  await control.setScenario('on-ramp', 'normal');
  // The service is not called for a moment after several errors.
  await vi.waitFor(async () => {
    if (again.query()) await again.click();
    await expect.element(page.getByText('Local Dollar'), { timeout: 2_000 }).toBeVisible();
  }, 60_000);
}, 120_000);

it.each(['providers', 'payments'])('says why nothing can be bought if only the %s cannot be read', async (part) => {
  const send = globalThis.fetch;
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (...request) => {
    const answer = await send(...request);
    return new URL(answer.url).pathname.endsWith(`/${part}`) ? new Response('', { status: 400 }) : answer;
  });
  onTestFinished(() => void vi.restoreAllMocks());
  await start();
  await goToBuy({ assetId: LUSD, amount: 100 });
  await expect.element(page.getByText('We could not load this')).toBeVisible();
});

it('asks for no payment once the money has arrived, or the order has ended', async () => {
  const { ramps } = await start();
  const buyer = 'grace@example.com';
  const method = '/payments/bank-transfer';
  const { stateToken } = await ramps.transakSendUserOtp(buyer);
  const code = (await control.run('transak', 'readCode', { email: buyer })) as string;
  await ramps.transakVerifyUserOtp(buyer, code, stateToken);
  await control.run('transak', 'decideIdentity', { email: buyer, isApproved: true });
  const { quoteId } = await ramps.transakGetBuyQuote('USD', LUSD, 'eip155:1', method, '100');
  const { providerOrderId } = await ramps.transakCreateOrder(quoteId, testWallets.new.addresses[0], method);
  NavigationHolder.navigation?.navigate(...createBankDetailsNavDetails(providerOrderId));
  const account = page.getByText('DE02120300000000202051');
  await expect.element(account).toBeVisible();
  // On the smallest phone, the label must not cover the account number.
  await page.viewport(360, 640);
  const [label, number] = [page.getByText('IBAN', { exact: true }), account].map((text) =>
    text.element().getBoundingClientRect(),
  );
  expect(label!.bottom <= number!.top || label!.right <= number!.left).toBe(true);
  for (const [command, title] of [
    ['receiveTransfer', 'Your transfer is on its way'],
    ['expire', 'Order expired'],
  ] as const) {
    await control.run('on-ramp', command, { code: providerOrderId });
    await expect.element(page.getByText(title)).toBeVisible();
    await expect.element(account).not.toBeInTheDocument();
    await expect.element(button('Cancel order')).not.toBeInTheDocument();
  }
});

it('asks for documents when the provider needs them only after it has checked the details', async () => {
  const { ramps } = await start();
  const [buyer, method] = ['mary@example.com', '/payments/bank-transfer'];
  const { stateToken } = await ramps.transakSendUserOtp(buyer);
  const code = (await control.run('transak', 'readCode', { email: buyer })) as string;
  await ramps.transakVerifyUserOtp(buyer, code, stateToken);
  const { quoteId } = await ramps.transakGetBuyQuote('USD', LUSD, 'eip155:1', method, '100');
  const checked = await ramps.transakGetKycRequirement(quoteId);
  const asked = vi.spyOn(ramps, 'transakGetKycRequirement').mockResolvedValue({ ...checked, status: 'SUBMITTED' });
  onTestFinished(() => asked.mockRestore());
  const purchase = {
    ...{ amount: '100', assetId: LUSD, chainId: 'eip155:1', currency: 'USD', paymentMethodId: method },
    walletAddress: testWallets.new.addresses[0],
  };
  NavigationHolder.navigation?.navigate(RAMP.TOKEN_SELECTION, {
    screen: RAMP.TOKEN_SELECTION_ROOT,
    params: { screen: RAMP.KYC_PROCESSING, params: { purchase, quoteId } },
  });
  await expect.element(page.getByText('The provider looks at your details')).toBeVisible();
  asked.mockResolvedValue({ ...checked, status: 'ADDITIONAL_FORMS_REQUIRED' });
  await expectRoute(RAMP.ADDITIONAL_VERIFICATION);
});
