import { encodeFunctionData, parseAbi, parseEther } from 'viem';
import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { ACTIVITY_SCREENS } from '~/components/UI/Activity/routes';
import { PAY_SCREENS } from '~/components/UI/TransactionPay/routes';
import { PayWithSheetTestIds, TransactionPayComponentIDs as pay } from '~/components/UI/TransactionPay/testIds';
import { KUSD_TOKEN_ADDRESS } from '~/constants/kusd';
import { Engine } from '~/core/Engine';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { ConfirmationInfoComponentIDs, ConfirmationSelectorsIDs } from '~/screens/Confirmations/testIds';
import { selectKusdConvertibleTokens } from '~/selectors/kusd';
import { CONFIRM_TABLES } from '~/tables/confirm';
import { PAY_TABLES } from '~/tables/pay';
import { expectRoute } from '~/test/currentRoute';
import { openPayingWallet } from '~/test/openPayingWallet';
import { getClaimPayoutFromReceipt } from '~/util/kusd';
import { EarnTransactionMonitor, KusdConversionDetails } from './index';
import { KUSD_SCREENS } from './routes';
import { EARN_TEST_IDS, KusdMaxConversionInfoTestIds, MoneyConvertStablecoinsTestIds } from './testIds';

const SOON = { timeout: 45_000 };
const TIVRA_USDC = '0x176211869cA2b568f2A7D4EE941E073a821EE1ff';
const TIVRA = 59144;
const USDC = '0xA0b86991c6218b36c1d19D4a2e9Eb0cE3606eB48';

const DETAILS = { convert: () => KusdConversionDetails };

const education = EARN_TEST_IDS.KUSD.CONVERSION_EDUCATION_VIEW;
const confirm = page.getByTestId(ConfirmationSelectorsIDs.CONFIRM_BUTTON);
const listConversions = () =>
  Engine.context.TransactionController.state.transactions.filter(({ type }) => type === 'kusdConversion');

/** Opens the cash screen for an account with USDC on two networks. */
async function openCash() {
  const wallet = await openPayingWallet({
    screens: KUSD_SCREENS,
    rootScreens: { ...PAY_SCREENS, ...ACTIVITY_SCREENS },
    hosts: <EarnTransactionMonitor />,
    tables: { confirm: () => CONFIRM_TABLES, pay: () => PAY_TABLES, activity: () => ({ details: DETAILS }) },
  });
  const { from, mint } = wallet;
  const tivra = wallet.connect(TIVRA);
  await tivra.setBalance({ address: from, value: parseEther('1') });
  await mint(USDC, 80_000_000n);
  await mint(TIVRA_USDC, 60_000_000n, from, tivra);
  const { AccountsController, AssetsController, NetworkEnablementController, TokensController } = Engine.context;
  const account = AccountsController.getAccountByAddress(from)!;
  Engine.setSelectedAddress(from);
  NetworkEnablementController.enableNetwork('0xe708');
  // Otherwise new tokens would only be found at the next poll.
  const usdc = { symbol: 'USDC', decimals: 6 };
  await TokensController.addToken({ ...usdc, address: USDC, networkClientId: 'mainnet' });
  await TokensController.addToken({ ...usdc, address: TIVRA_USDC, networkClientId: 'tivra-mainnet' });
  await AssetsController.getAssets([account], { chainIds: ['eip155:1', 'eip155:59144'], forceUpdate: true });
  await expect.poll(() => selectKusdConvertibleTokens(wallet.app.store.getState()).length, SOON).toBe(2);
  await Engine.context.GeolocationController.getGeolocation();
  NavigationHolder.navigation?.navigate(RouteNames.WALLET.CASH_TOKENS_FULL_VIEW);
  return { ...wallet, tivra };
}

/** In a blocked country the conversion is not offered anywhere. */
async function whileBlocked(look: () => Promise<unknown>): Promise<void> {
  const { RemoteFeatureFlagController } = Engine.context;
  const blocked = 'kusdConversionGeoBlockedCountries';
  RemoteFeatureFlagController.setFlagOverride(blocked, { blockedRegions: [''] });
  await look();
  RemoteFeatureFlagController.removeFlagOverride(blocked);
}

it('converts a stablecoin to kUSD once, also after switching to a token on another network', async () => {
  const { from, readTokenBalance, tivra } = await openCash();
  await expect.element(page.getByTestId(MoneyConvertStablecoinsTestIds.CONTAINER), SOON).toBeInTheDocument();
  await page.getByRole('button', { name: 'Convert to kUSD' }).click();
  await expect.element(page.getByTestId(education.CONTAINER), SOON).toBeInTheDocument();
  await page.getByTestId(education.PRIMARY_BUTTON).click();

  await expect.element(page.getByTestId(pay.PAY_WITH_ROW), SOON).toHaveTextContent('USDC on Ethereum');
  for (const key of '25') await page.getByRole('button', { name: key, exact: true }).click();
  await page.getByTestId(pay.PAY_WITH_ROW).click();
  await page.getByTestId(PayWithSheetTestIds.token('0xe708', TIVRA_USDC)).click();
  await expect.element(page.getByTestId(pay.PAY_WITH_ROW), SOON).toHaveTextContent('USDC on Tivra');
  await expect.element(page.getByTestId(pay.AMOUNT)).toHaveTextContent('$25');
  await page.getByRole('button', { name: 'Continue' }).click();
  await expect.element(confirm, SOON).toBeEnabled();
  await confirm.click();

  await expect.poll(() => readTokenBalance(KUSD_TOKEN_ADDRESS, from, tivra), SOON).toBe(25_000_000n);
  await expectRoute(RouteNames.WALLET.CASH_TOKENS_FULL_VIEW);
  await expect.poll(() => listConversions().map(({ status }) => status), SOON).toEqual(['confirmed']);
  expect(Engine.context.ApprovalController.state.pendingApprovals).toEqual({});
  await expect.element(page.getByText('25 kUSD'), SOON).toBeInTheDocument();

  const [{ id: txIdentifier } = { id: '' }] = listConversions();
  NavigationHolder.navigation?.navigate(RouteNames.ACTIVITY_DETAILS, { txIdentifier });
  const convertAgain = page.getByRole('button', { name: 'Convert again' });
  await expect.element(convertAgain, SOON).toBeInTheDocument();
  await whileBlocked(() => expect.element(convertAgain).not.toBeInTheDocument());
  await convertAgain.click(SOON);
  await expect.element(page.getByTestId(pay.PAY_WITH_ROW), SOON).toHaveTextContent('USDC on Tivra');
});

it('converts the whole balance of a token to kUSD, with the fee taken out of it', async () => {
  const { from, readTokenBalance } = await openCash();
  const convertAll = page.getByRole('button', { name: 'Convert all USDC' }).first();
  await expect.element(convertAll, SOON).toBeInTheDocument();
  await whileBlocked(() => expect.element(convertAll).not.toBeInTheDocument());
  await convertAll.click(SOON);
  await expect.element(page.getByTestId(KusdMaxConversionInfoTestIds.RATE), SOON).toHaveTextContent('1 USDC =');
  await expect.element(confirm, SOON).toBeEnabled();
  await confirm.click();
  await expect.poll(() => readTokenBalance(USDC, from), SOON).toBeLessThan(10_000n);
  await expect.poll(async () => Number(await readTokenBalance(KUSD_TOKEN_ADDRESS, from)), SOON).toBeGreaterThan(75e6);
  await expectRoute(RouteNames.WALLET.CASH_TOKENS_FULL_VIEW);
});

it('shows the amount and recipient of a claim, and reads the received amount from its receipt', async () => {
  const { ask, from } = await openPayingWallet({ tables: { confirm: () => CONFIRM_TABLES } });
  const abi = parseAbi(['function mint(address to, uint256 amount)']);
  const data = encodeFunctionData({ abi, functionName: 'mint', args: [from, 1_500_000n] });
  const { result } = await ask({ to: KUSD_TOKEN_ADDRESS, data }, { type: 'kusdClaim' });
  result.catch(() => undefined);
  const view = page.getByTestId(ConfirmationInfoComponentIDs.KUSD_CLAIM);
  await expect.element(view, SOON).toHaveTextContent('Claiming to');
  await expect.element(view, SOON).toHaveTextContent('1.5');
  await expect.element(confirm, SOON).toBeEnabled();
  await confirm.click();
  const readClaim = () =>
    Engine.context.TransactionController.state.transactions.find(({ type }) => type === 'kusdClaim')?.txReceipt?.logs;
  await expect.poll(() => getClaimPayoutFromReceipt(readClaim(), from), SOON).toBe('1500000');
});
