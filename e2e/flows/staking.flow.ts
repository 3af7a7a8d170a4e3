import { testWallets } from 'local-world';
import { expect, it } from 'vitest';
import { AmountEntrySelectorsIDs as amount } from '~/components/UI/AmountEntry/testIds';
import { TronStakingButtonsTestIds, TronStakingCtaTestIds } from '~/components/UI/Earn/testIds';
import { MoxelDialogSelectorsIDs } from '~/components/UI/Moxels/testIds';
import { getAssetTestId } from '~/components/UI/Tokens/testIds';
import { homeScreen } from '../drivers/home';
import { setStage } from '../support/openApp';

it('stakes TRX with its vote, and takes a part of it back', async () => {
  const { openPhone } = await setStage();
  const page = await openPhone({ wallet: testWallets.funded });
  page.setDefaultTimeout(60_000);
  const at = (testId: string) => page.getByTestId(testId).last();
  const agree = async (text: string) => {
    await at(MoxelDialogSelectorsIDs.CONTAINER).filter({ hasText: text }).waitFor();
    await at(MoxelDialogSelectorsIDs.CONFIRM).click();
  };
  // The home shows only the tokens of the highest value, and TRX may not be among them.
  await homeScreen(page).openAllTokens();
  await at(getAssetTestId('TRX')).click();
  await at(TronStakingCtaTestIds.EARN_BUTTON).click();
  for (const digit of ['1', '0', '0']) await at(amount.key(digit)).click();
  await at(amount.CONTINUE_BUTTON).click();
  await agree('Stake TRX');
  await agree('Your new votes go to');

  await at('staked-trx').filter({ hasText: '100 sTRX' }).waitFor();
  expect(await page.getByTestId('tron-vote-banner').count()).toBe(0);
  await at(TronStakingButtonsTestIds.UNSTAKE_BUTTON).click();
  await at(amount.percent(50)).click();
  await at(amount.CONTINUE_BUTTON).click();
  await agree('Unstake TRX');
  await page.getByText('You are unstaking 50 TRX').waitFor();
  await at('staked-trx').filter({ hasText: '50 sTRX' }).waitFor();
});
