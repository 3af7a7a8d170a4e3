import { afterEach, expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { EngineHolder } from '~/core/Engine/holder';
import { setCandidateSubscriptionId } from '~/reducers/rewards';
import { createStore } from '~/store/createStore';
import type { RootState } from '~/store/types';
import { renderScreen } from '~/test/renderScreen';
import { REFERRAL_INFO_SECTION_TEST_IDS as ids, ReferralInfoSection } from './ReferralInfoSection';

afterEach(() => EngineHolder.hold(undefined));

it('explains referrals to a member who is no longer a VIP', async () => {
  EngineHolder.hold({ controllerMessenger: { call: async () => null } } as never);
  const backgroundState = {
    RemoteFeatureFlagController: {
      remoteFeatureFlags: { vipProgramEnabled: { enabled: true, minimumVersion: '0.0.1' } },
    },
    RewardsController: { subscriptions: { one: { id: 'one', features: { vip: { enabled: true } } } } },
  };
  const store = createStore({ preloadedState: { engine: { backgroundState } } as unknown as Partial<RootState> });
  store.dispatch(setCandidateSubscriptionId('one'));
  await renderScreen(ReferralInfoSection, { store });
  await expect.element(page.getByTestId(ids.GENERIC)).toBeVisible();
});
