import { formatTokenQuantity } from '@nembra/primitives';
import type { StyleProp, ViewStyle } from 'react-native';
import { Banner, BannerAlertSeverity, BannerVariant } from '~/component-library/components/Banners/Banner';
import { ButtonVariants } from '~/component-library/components/Buttons/Button/types';
import { locale, strings } from '~/locales/i18n';
import { EarnSelectorsIDs } from '../testIds';
import { renderUnstakingTimeRemaining, type TimeRemaining } from './exitRequests';

/** An amount that is leaving the pool. */
export function UnstakingBanner({
  timeRemaining,
  amountEth,
  style,
}: {
  timeRemaining: TimeRemaining;
  amountEth: string;
  style?: StyleProp<ViewStyle>;
}) {
  return (
    <Banner
      variant={BannerVariant.Alert}
      severity={BannerAlertSeverity.Info}
      description={renderUnstakingTimeRemaining(timeRemaining, amountEth)}
      style={style}
      testID="unstaking-banner"
    />
  );
}

/** An amount that has left the pool and can be claimed. */
export function ClaimBanner({
  amountEth,
  isClaiming,
  onClaim,
}: {
  amountEth: string;
  isClaiming: boolean;
  onClaim: () => void;
}) {
  return (
    <Banner
      variant={BannerVariant.Alert}
      severity={BannerAlertSeverity.Success}
      description={strings('stake.banner_text.has_claimable_eth', { amountEth })}
      actionButtonProps={{
        variant: ButtonVariants.Secondary,
        label: strings('stake.claim'),
        onPress: onClaim,
        isDisabled: isClaiming,
        testID: EarnSelectorsIDs.CLAIM_BUTTON,
      }}
      testID={EarnSelectorsIDs.CLAIM_BANNER}
    />
  );
}

/** Says that earning has a disruption. */
export function EarnMaintenanceBanner() {
  return (
    <Banner
      variant={BannerVariant.Alert}
      severity={BannerAlertSeverity.Warning}
      description={strings('earn.service_interruption_banner.maintenance_message')}
    />
  );
}

/** Formats an amount in whole units with at most `decimalPlaces` decimals. */
export const fixDisplayAmount = (amount: string, decimalPlaces: number) =>
  formatTokenQuantity(amount, locale, decimalPlaces);
