import { controlWorld } from 'local-world/control';
import { parseEther } from 'viem';
import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { AmountEntrySelectorsIDs as amount } from '~/components/UI/AmountEntry/testIds';
import { TOKEN_DETAILS_SCREENS } from '~/components/UI/TokenDetails/routes';
import { Engine } from '~/core/Engine';
import { setLocale } from '~/locales/i18n';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { ConfirmationSelectorsIDs } from '~/screens/Confirmations/testIds';
import { CONFIRM_TABLES } from '~/tables/confirm';
import { expectRoute } from '~/test/currentRoute';
import { openPayingWallet } from '~/test/openPayingWallet';
import { worldUrl } from '~/test/worldUrl';
import { EarnTokenSection } from '../EarnTokenSection';
import { EARN_SCREENS } from '../routes';
import { EarnSelectorsIDs as ids } from '../testIds';
import { createPooledStaking } from './pooledStaking';

const SOON = { timeout: 45_000 };
const ETHER = {
  address: '0x0000000000000000000000000000000000000000',
  chainId: '0x1',
  symbol: 'ETH',
  decimals: 18,
  isNative: true,
};
const at = (testId: string) => page.getByTestId(testId).last();
const press = async (testId: string) => {
  await expect.element(at(testId), SOON).toBeEnabled();
  await at(testId).click();
};
const openPage = () => NavigationHolder.navigation?.navigate('AssetStackFlow', ETHER);
/** Confirms the transaction; the activity screen then opens. */
async function confirm(): Promise<void> {
  await press(ConfirmationSelectorsIDs.CONFIRM_BUTTON);
  const { TransactionController } = Engine.context;
  await expect
    .poll(() => TransactionController.state.transactions.map(({ status }) => status), SOON)
    .not.toContain('unapproved');
  await expect
    .poll(() => TransactionController.state.transactions.every(({ status }) => status === 'confirmed'), SOON)
    .toBe(true);
  await expectRoute(RouteNames.TRANSACTIONS_VIEW);
}

it('stakes from the page of ether, and claims there what has left the pool', async () => {
  const { chain, from } = await openPayingWallet({
    screens: { ...EARN_SCREENS, ...TOKEN_DETAILS_SCREENS },
    tables: { tokenPage: () => ({ sections: { earn: () => EarnTokenSection } }), confirm: () => CONFIRM_TABLES },
  });
  const { AccountsController, AccountTreeController } = Engine.context;
  const { id } = AccountsController.getAccountByAddress(from)!;
  const groups = Object.values(AccountTreeController.state.accountTree.wallets).flatMap((one) =>
    Object.values(one.groups),
  );
  AccountTreeController.setSelectedAccountGroup(groups.find(({ accounts }) => accounts.includes(id))!.id);

  // Simulates a start while offline.
  Engine.context.EarnController.resetState();
  openPage();
  await expect.element(at(ids.STAKE_BUTTON), SOON).toBeVisible();
  await press(ids.RATE_INFO);
  await expect.element(page.getByTestId('interactive-chart'), SOON).toBeVisible();
  await press('learn-more-close-button');
  await press(ids.STAKE_BUTTON);
  await press(amount.key('1'));
  await press(amount.CONTINUE_BUTTON);
  await expect.element(page.getByTestId('staking-amount'), SOON).toHaveTextContent('1');
  await expect.element(at(ConfirmationSelectorsIDs.CONFIRM_BUTTON), SOON).toBeEnabled();
  await confirm();

  openPage();
  await expect.element(at(ids.STAKED_BALANCE), SOON).toHaveTextContent(/Staked(1|0\.99999) ETH/);
  await expect.element(at(ids.EARNINGS), SOON).toBeVisible();
  // When the service fails, the stake is still read from the chain, and unknown values are not shown as zero.
  const { setScenario } = controlWorld(worldUrl);
  await setScenario('staking', 'exception');
  Engine.context.EarnController.resetState();
  await expect.poll(() => page.getByTestId(ids.EARNINGS).elements(), SOON).toEqual([]);
  await expect.element(at(ids.STAKED_BALANCE), SOON).toHaveTextContent(/Staked(1|0\.99999) ETH/);
  await setScenario('staking', 'normal');
  await Engine.context.EarnController.refreshEarnPortfolio(from, { resetCache: true });
  await press(ids.UNSTAKE_BUTTON);
  await press(amount.percent(50));
  await press(amount.CONTINUE_BUTTON);
  await expect.element(at(ConfirmationSelectorsIDs.CONFIRM_BUTTON), SOON).toBeEnabled();
  await confirm();

  openPage();
  await expect.element(at('unstaking-banner'), SOON).toHaveTextContent('You are unstaking 0.5 ETH');
  Engine.context.PreferencesController.setPrivacyMode(true);
  await expect.element(at('unstaking-banner')).not.toHaveTextContent(/0\.\d/);
  Engine.context.PreferencesController.setPrivacyMode(false);
  await chain.increaseTime({ seconds: 5 * 86_400 });
  await chain.mine({ blocks: 1 });
  await Engine.context.EarnController.refreshPooledStakes({ resetCache: true });
  await press(ids.CLAIM_BUTTON);
  await expect.element(page.getByTestId('staking-amount'), SOON).toHaveTextContent(/^0\.5/);
  await expect.element(at(ConfirmationSelectorsIDs.CONFIRM_BUTTON), SOON).toBeEnabled();
  await confirm();
  await expect
    .poll(() => Engine.context.EarnController.state.pooled_staking[1]?.pooledStakes?.exitRequests, SOON)
    .toEqual([]);
}, 240_000);

it('writes the amount to stake in the format of the language', async () => {
  const { from } = await openPayingWallet({ tables: { confirm: () => CONFIRM_TABLES } });
  await setLocale('de');
  await createPooledStaking('0x1').createPooledStakingDeposit(`${parseEther('1.25')}`, from);
  await expect.element(page.getByTestId('staking-amount'), SOON).toHaveTextContent('1,25 ETH');
});
