import { buildSettings } from '~/platform/build-settings';

export const REWARDS_LEARN_MORE_URL = buildSettings.rewardsLearnMoreUrl;
export const REWARDS_ONBOARD_TERMS_URL = buildSettings.rewardsTermsUrl;
export const REWARDS_ONBOARD_OPTIN_LEGAL_LEARN_MORE_URL = REWARDS_LEARN_MORE_URL;
