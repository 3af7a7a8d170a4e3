import {
  Button,
  Icon,
  IconColor,
  type IconName,
  Text,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';

const ICONS = {
  info: { name: 'Info', color: IconColor.PrimaryDefault },
  expired: { name: 'Clock', color: IconColor.PrimaryDefault },
  error: { name: 'CircleX', color: IconColor.ErrorDefault },
} as const satisfies Record<string, { name: IconName; color: IconColor }>;

export type ErrorViewProps = {
  icon?: keyof typeof ICONS;
  title?: string;
  description: string;
  ctaLabel?: string;
  /** Without it, there is no button. */
  ctaOnPress?(): void;
  /** Whether the error fills the whole screen or only a part of it. */
  asScreen?: boolean;
  testID?: string;
};

/** Replaces content that could not be shown: explains the error and offers the next step. */
export function ErrorView({
  icon = 'error',
  title = strings('fiat_on_ramp_aggregator.error'),
  description,
  ctaLabel = strings('fiat_on_ramp_aggregator.checkout.try_again'),
  ctaOnPress,
  asScreen,
  testID,
}: ErrorViewProps) {
  const tw = useTailwind();
  return (
    <View
      testID={testID}
      accessibilityRole="alert"
      style={tw('items-center justify-center gap-3 py-8', asScreen && 'flex-1 bg-default px-6')}
    >
      <Icon size="xl" {...ICONS[icon]} />
      <Text variant={TextVariant.HeadingMd} twClassName="text-center">
        {title}
      </Text>
      <Text color={TextColor.TextAlternative} twClassName="text-center">
        {description}
      </Text>
      {ctaOnPress ? (
        <Button variant="secondary" onPress={ctaOnPress} twClassName="mt-3 self-center">
          {ctaLabel}
        </Button>
      ) : null}
    </View>
  );
}
