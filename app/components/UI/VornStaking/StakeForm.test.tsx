/*
 * Renders the stake form with a hand-made staking state and checks which status text it shows. The
 * casts allow the state to hold just the fields that matter here.
 */
import type { VornPublicConfig } from '@nembra/vorn-protocol';
import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { strings } from '~/locales/i18n';
import { renderScreen } from '~/test/renderScreen';
import { StakeForm } from './StakeForm';
import type { VornStakingInUse } from './useVornStaking';

it('says that a stake is on its way, and not that it is left to confirm', async () => {
  // The wallet was closed after the stake was sent, so the contract still has the approval.
  const staking = {
    held: { balanceRaw: 50n, allowanceRaw: 20n },
    pendingTransaction: { id: 'sent', stage: 'stake' },
  } as VornStakingInUse;
  // With no decimals, raw and written amounts are the same number: the form starts with the
  // approved 20.
  const config = { vornDecimals: 0 } as VornPublicConfig;
  await renderScreen(() => (
    <StakeForm config={config} staking={staking} isConnected direction="stake" onClose={() => undefined} />
  ));
  await expect.element(page.getByText(strings('vorn_trade.pending'))).toBeVisible();
  // The allowance of 20 covers the entry of 20, so this text would show if the pending transaction
  // did not come first.
  await expect.element(page.getByText(strings('vorn_staking.approved'))).not.toBeInTheDocument();
});
