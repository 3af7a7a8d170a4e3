import { Icon, IconColor, IconSize, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { Banner, BannerAlertSeverity, BannerVariant } from '~/component-library/components/Banners/Banner';
import { ButtonVariants } from '~/component-library/components/Buttons/Button/types';
import { strings } from '~/locales/i18n';
import { TronErrorsBannerTestIds, TronUnstakedBannerTestIds } from '../testIds';

/** TRX that is being unstaked. */
export function TronUnstakingBanner({ amount }: { amount: string }) {
  return (
    <Banner
      variant={BannerVariant.Alert}
      severity={BannerAlertSeverity.Info}
      title={strings('stake.tron.unstaking_banner.title', { amount })}
      description={strings('stake.tron.unstaking_banner.description')}
    />
  );
}

/** TRX that has been unstaked and can be claimed. */
export function TronUnstakedBanner({
  amount,
  isClaiming,
  onClaim,
}: {
  amount: string;
  isClaiming: boolean;
  /** Without a handler no button is shown. */
  onClaim?: () => void;
}) {
  return (
    <Banner
      variant={BannerVariant.Alert}
      severity={BannerAlertSeverity.Success}
      description={
        <Text variant={TextVariant.BodySm} testID={TronUnstakedBannerTestIds.BANNER_DESCRIPTION}>
          {strings('stake.tron.unstaked_banner', { amount })}
        </Text>
      }
      actionButtonProps={
        onClaim && {
          variant: ButtonVariants.Secondary,
          label: strings('stake.claim'),
          loading: isClaiming,
          onPress: onClaim,
          testID: TronUnstakedBannerTestIds.CLAIM_BUTTON,
        }
      }
    />
  );
}

/** The errors of a failed action, one line each. */
export function TronErrorsBanner({ messages }: { messages: readonly string[] }) {
  const tw = useTailwind();
  return (
    <View
      style={tw('flex-row gap-2 rounded-lg bg-error-muted p-3')}
      accessibilityRole="alert"
      testID={TronErrorsBannerTestIds.CONTAINER}
    >
      <Icon name="Error" size={IconSize.Sm} color={IconColor.ErrorDefault} />
      <View style={tw('shrink')}>
        {messages.map((message) => (
          <Text key={message} variant={TextVariant.BodySm} color={TextColor.ErrorDefault}>
            {`• ${message}`}
          </Text>
        ))}
      </View>
    </View>
  );
}
