/*
 * Takes TRX through staking, partial unstaking and claiming, with the local world supplying the
 * passage of time and a block that is held back. The amounts depend on each other: 100 staked,
 * half taken back, 50 claimed.
 */
import { controlWorld, testWallets } from 'local-world';
import { expect, it } from 'vitest';
import { AmountEntrySelectorsIDs as amount } from '~/components/UI/AmountEntry/testIds';
import {
  TronStakingButtonsTestIds,
  TronStakingCtaTestIds,
  TronUnstakedBannerTestIds,
} from '~/components/UI/Earn/testIds';
import { MoxelDialogSelectorsIDs } from '~/components/UI/Moxels/testIds';
import { getAssetTestId } from '~/components/UI/Tokens/testIds';
import { homeScreen } from '../drivers/home';
import { loginScreen } from '../drivers/login';
import { setStage } from '../support/openApp';

it('stakes TRX with its vote, takes a part of it back, and claims it once', async () => {
  const { world, openPhone } = await setStage();
  const control = controlWorld(world.url);
  const page = await openPhone({ wallet: testWallets.funded });
  page.setDefaultTimeout(60_000);
  // Several elements can carry the same test id, and the last one is used.
  const at = (testId: string) => page.getByTestId(testId).last();
  // Waits for the text before confirming. Two dialogs can follow each other with the same button,
  // and the text tells which one is being agreed to.
  const agree = async (text: string) => {
    await at(MoxelDialogSelectorsIDs.CONTAINER).filter({ hasText: text }).waitFor();
    await at(MoxelDialogSelectorsIDs.CONFIRM).click();
  };
  const openTron = async () => {
    // The home shows only the tokens of the highest value, and TRX may not be among them.
    await homeScreen(page).openAllTokens();
    await at(getAssetTestId('TRX')).click();
  };
  await openTron();
  await at(TronStakingCtaTestIds.EARN_BUTTON).click();
  for (const digit of ['1', '0', '0']) await at(amount.key(digit)).click();
  await at(amount.CONTINUE_BUTTON).click();
  await agree('Stake TRX');
  await agree('Your new votes go to');

  await at('staked-trx').filter({ hasText: '100 sTRX' }).waitFor();
  expect(await page.getByTestId('tron-vote-banner').count()).toBe(0);
  await at(TronStakingButtonsTestIds.UNSTAKE_BUTTON).click();
  // 50% of the 100 staked gives the 50 TRX expected below.
  await at(amount.percent(50)).click();
  await at(amount.CONTINUE_BUTTON).click();
  await agree('Unstake TRX');
  await page.getByText('You are unstaking 50 TRX').waitFor();
  await at('staked-trx').filter({ hasText: '50 sTRX' }).waitFor();

  // Fifteen days, or 1,296,000 seconds, carry the world past the 14 days that TRON makes unstaked
  // coins wait.
  await control.run('world', 'moveClock', { seconds: 15 * 86_400 });
  await page.reload();
  // The reload locks the wallet, so the password is needed again.
  await loginScreen(page).unlock(testWallets.funded.password);
  await openTron();
  // While the claim waits for its block, the coins are not offered again.
  await control.setScenario('tron', 'held');
  const claim = at(TronUnstakedBannerTestIds.CLAIM_BUTTON);
  await claim.click();
  await agree('Claim unstaked TRX');
  await page.getByText('Claiming stake').waitFor();
  expect(await claim.isEnabled()).toBe(false);
  await control.setScenario('tron', 'normal');
  // The button goes away only after the held block is released.
  await claim.waitFor({ state: 'detached' });
  await page.getByText('Stake claimed').last().waitFor();
  await page.getByText('+50 TRX').last().waitFor();
});
