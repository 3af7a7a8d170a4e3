import type { LinkHandler } from '~/core/DeeplinkManager';
import { ReduxService } from '~/core/redux/ReduxService';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { setOnboardingReferralCode } from '~/reducers/rewards';
import { selectCampaigns, selectKnownSubscriptionId } from '~/selectors/rewards';
import { findCampaignKind } from './campaigns/campaignKinds';
import { openRewards } from './utils/navigateToRewardsRoute';

const CODE = /^[A-Z\d]{3,32}$/i;

/**
 * `rewards?referral=WAVE018` fills in a code, and `rewards?campaign=ID` shows a campaign. A link never joins the
 * rewards.
 */
export const rewardsLink: LinkHandler = {
  destination: () => strings('deep_link_modal.opens.rewards'),
  open({ params: { referral, campaign } }) {
    const state = ReduxService.store.getState();
    if (typeof campaign === 'string' && selectKnownSubscriptionId(state)) {
      const known = selectCampaigns(state)?.find(({ id }) => id === campaign);
      const kind = known && findCampaignKind(known.type);
      return kind
        ? openRewards(kind.details, { campaignId: campaign })
        : openRewards(RouteNames.REWARDS_CAMPAIGNS_VIEW);
    }
    const code = typeof referral === 'string' && CODE.test(referral) ? referral : undefined;
    if (!code) return openRewards();
    const { store } = ReduxService;
    if (selectKnownSubscriptionId(store.getState())) return openRewards(RouteNames.REWARDS_REFERRAL_VIEW, { code });
    store.dispatch(setOnboardingReferralCode(code));
    return openRewards();
  },
};
