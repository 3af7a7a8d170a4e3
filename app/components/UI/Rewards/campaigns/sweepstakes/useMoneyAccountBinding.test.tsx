import type { Campaign } from '@nembra/rewards-controller';
import { afterEach, expect, it, vi } from 'vitest';
import { EngineHolder } from '~/core/Engine/holder';
import { setCandidateSubscriptionId } from '~/reducers/rewards';
import { createStore } from '~/store/createStore';
import type { RootState } from '~/store/types';
import { renderScreen } from '~/test/renderScreen';
import { useMoneyAccountBinding } from './useMoneyAccountBinding';

const [startDate, endDate] = [0, Date.now() + 86_400_000].map((time) => new Date(time).toISOString());
const draw = { id: 'draw', startDate, endDate, details: { tour: [], mechanics: [] } } as unknown as Campaign;

function Draw() {
  useMoneyAccountBinding(draw, true);
  return null;
}

afterEach(() => EngineHolder.hold(undefined));

it("enters a participant's money account in a draw that comes without its own texts", async () => {
  const registerMoneyAccountBinding = vi.fn(async () => 'bound');
  EngineHolder.hold({ context: { RewardsController: { registerMoneyAccountBinding } } } as never);
  const account = { address: '0x1', options: { entropy: { id: 'phrase' } } };
  const backgroundState = {
    KeyringController: {
      isUnlocked: true,
      keyrings: [{ type: 'HD Key Tree', accounts: [], metadata: { id: 'phrase' } }],
    },
    MoneyAccountController: { moneyAccounts: { own: account } },
  };
  const store = createStore({ preloadedState: { engine: { backgroundState } } as unknown as Partial<RootState> });
  store.dispatch(setCandidateSubscriptionId('one'));
  await renderScreen(Draw, { store });
  await vi.waitFor(() => expect(registerMoneyAccountBinding).toHaveBeenCalledWith('0x1', 'one'));
});
