/*
 * Turns an optional error text into a banner under the fixed claim-error title. Undefined or an
 * empty text renders nothing.
 */
import { strings } from '~/locales/i18n';
import { RewardsErrorBanner } from '../parts/banners';
import { REWARDS_VIEW_SELECTORS as ids } from '../testIds';

export function ClaimError({ text }: { text: string | undefined }) {
  return text ? (
    <RewardsErrorBanner
      title={strings('rewards.claim_reward_error.title')}
      description={text}
      testID={ids.CLAIM_MODAL_ERROR_MESSAGE}
    />
  ) : null;
}
