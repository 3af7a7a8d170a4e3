/*
 * Draws the small claim button of one benefit. A press first reports the click for analytics and
 * then hands the benefit's address to the shared link opener, marked as coming from a benefit.
 */
import { Button, ButtonSize, ButtonVariant } from '@nembra/design-system';
import type { Benefit } from '@nembra/rewards-controller';
import { strings } from '~/locales/i18n';
import { openPartnerLink } from '../utils/openPartnerLink';
import { trackRewardsEvent } from '../utils/trackRewardsButton';

/** Opens the page of the partner who offers the benefit. */
export function BenefitClaimButton({ benefit: { id, longTitle, type, url } }: { benefit: Benefit }) {
  const claim = () => {
    // The type is spread in only when it has a name, so a nameless type leaves the key out.
    trackRewardsEvent('REWARDS_BENEFIT_BUTTON_CLICKED', {
      button_type: 'claim',
      benefit_id: `${id}`,
      benefit_name: longTitle,
      ...(type.name && { benefit_type: type.name }),
    });
    openPartnerLink(url, { fromBenefit: true });
  };
  return (
    <Button
      variant={ButtonVariant.Secondary}
      size={ButtonSize.Sm}
      onPress={claim}
      testID={`rewards-benefit-claim-${id}`}
    >
      {strings('rewards.benefits.claim')}
    </Button>
  );
}
