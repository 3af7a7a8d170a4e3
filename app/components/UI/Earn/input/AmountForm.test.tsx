import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { renderScreen } from '~/test/renderScreen';
import type { EarnToken } from '../earnTokens/types';
import { ResourceToggle } from '../tron/ResourceToggle';
import { AmountForm } from './AmountForm';
import { RewardsRows } from './RewardsRows';
import { EarnInputSelectorsIDs as ids } from './testIds';
import { useEarnAmountInput } from './useEarnAmountInput';

const TRX = {
  address: '',
  chainId: 'tron:728126428',
  symbol: 'TRX',
  name: 'Tron',
  decimals: 6,
  tokenFiatRate: 0.3,
  experience: { type: 'TRX_STAKING', apr: '4.6' },
} as EarnToken;
const balance = 2_000_000_000n;

function RefusedStake() {
  const input = useEarnAmountInput({ ...TRX, balance });
  return (
    <AmountForm
      testID="form"
      title="Stake"
      token={TRX}
      action="DEPOSIT"
      input={input}
      balance={balance}
      fault="The Tron network refused this transaction."
      isSubmitting={false}
      onQuickAmountPress={(value) => input.onQuickAmountPress({ value })}
      onCurrencySwitch={input.onCurrencySwitch}
      onReview={() => {}}
    >
      <RewardsRows token={TRX} amount="100" />
      <ResourceToggle value="bandwidth" onChange={() => {}} />
    </AmountForm>
  );
}

it.each([
  [412, 915],
  [360, 640],
])('keeps the reason for a refusal in sight in a window of %i x %i', async (width, height) => {
  await page.viewport(width, height);
  await renderScreen(RefusedStake);
  await expect.element(page.getByTestId(ids.FAULT)).toBeInViewport({ ratio: 0.9 });
});
