import { expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import type { TokenPage } from '~/components/UI/TokenDetails';
import { EngineHolder } from '~/core/Engine/holder';
import { stateWithAssets, toAssetsState } from '~/test/assetsState';
import { renderScreen } from '~/test/renderScreen';
import { EarnTokenSection } from '../EarnTokenSection';
import { TronStakingButtonsTestIds as buttons, TronStakingCtaTestIds, TronUnstakedBannerTestIds } from '../testIds';

const chainId = 'tron:728126428';
const trx = (part: string, amount: string) => ({
  id: `${chainId}/slip44:195${part}` as const,
  info: { type: 'native' as const, symbol: 'TRX', name: 'Tron', decimals: 6 },
  amount,
  price: 0.3,
});

function TrxSection() {
  const token = { address: `${chainId}/slip44:195`, chainId };
  return <EarnTokenSection {...({ token } as TokenPage)} />;
}

it('unstakes and claims TRX also while none can be staked', async () => {
  const lending = { positions: [], markets: [{}] };
  vi.spyOn(EngineHolder, 'context', 'get').mockReturnValue({ EarnController: { state: { lending } } } as never);
  const holdings = [trx('', '50'), trx('-staked-for-energy', '20'), trx('-ready-for-withdrawal', '3')];
  const EarnController = { pooled_staking: { isEligible: true }, lending: { isEligible: true, markets: [] } };
  await renderScreen(TrxSection, {
    // Without the feature flags no stakes are offered.
    state: stateWithAssets(toAssetsState(holdings), { enabled: ['0x1', chainId], controllers: { EarnController } }),
  });
  await expect.element(page.getByTestId('staked-trx')).toHaveTextContent('20 sTRX');
  await expect.element(page.getByTestId(buttons.UNSTAKE_BUTTON)).toBeVisible();
  await expect.element(page.getByTestId(TronUnstakedBannerTestIds.CLAIM_BUTTON)).toBeVisible();
  for (const offer of [buttons.STAKE_MORE_BUTTON, TronStakingCtaTestIds.EARN_BUTTON]) {
    expect(page.getByTestId(offer).elements()).toEqual([]);
  }
});
