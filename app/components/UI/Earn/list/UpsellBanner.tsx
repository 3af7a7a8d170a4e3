import { ButtonIcon, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';

export const UPSELL_BANNER_VARIANTS = { HEADER: 'HEADER', BODY: 'BODY' } as const;

type HeaderProps = { primaryText: string; secondaryText: string; tertiaryText: string };
type BodyProps = { primaryText: string; secondaryText: string; onTooltip: () => void };
export type UpsellBannerProps =
  | (HeaderProps & { variant?: typeof UPSELL_BANNER_VARIANTS.HEADER })
  | (BodyProps & { variant: typeof UPSELL_BANNER_VARIANTS.BODY });

/** Shows what the user could earn. */
export function UpsellBanner({ variant, ...props }: UpsellBannerProps) {
  if (variant === UPSELL_BANNER_VARIANTS.BODY) return <UpsellBannerBody {...(props as BodyProps)} />;
  return <UpsellBannerHeader {...(props as HeaderProps)} />;
}

function UpsellBannerHeader({ primaryText, secondaryText, tertiaryText }: HeaderProps) {
  const tw = useTailwind();
  return (
    <View style={tw('items-center gap-2 rounded-lg bg-section px-4 py-6')} testID="earn-upsell-banner">
      <Text color={TextColor.TextAlternative} twClassName="text-center">
        {primaryText}
      </Text>
      <Text variant={TextVariant.HeadingLg} color={TextColor.SuccessDefault}>
        {secondaryText}
      </Text>
      <Text color={TextColor.TextAlternative} twClassName="text-center">
        {tertiaryText}
      </Text>
    </View>
  );
}

function UpsellBannerBody({ primaryText, secondaryText, onTooltip }: BodyProps) {
  const tw = useTailwind();
  return (
    <View style={tw('flex-row items-center justify-between rounded-lg bg-alternative p-4')}>
      <View style={tw('shrink flex-row items-center gap-1')}>
        <Text color={TextColor.TextAlternative}>{primaryText}</Text>
        <ButtonIcon iconName="Info" size="sm" accessibilityLabel={strings('stake.rate_info')} onPress={onTooltip} />
      </View>
      <Text color={TextColor.SuccessDefault}>{secondaryText}</Text>
    </View>
  );
}
