/*
 * Builds the section that offers conversion of the given tokens: a heading with token icons, a
 * description with the bonus rate, feature tags, a row per token and a main button. The order of
 * the token array matters, since the icons and the main button take from its front. The rows start
 * and report their own conversions, while the main button goes through convert here.
 */
import {
  Button,
  FontWeight,
  Icon,
  IconColor,
  IconSize,
  Tag,
  Text,
  TextColor,
  TextVariant,
  useTailwind,
  useTheme,
} from '@nembra/design-system';
import { View } from 'react-native';
import { TokenAvatar } from '~/components/UI/Tokens';
import { KUSD_CONVERSION_APY } from '~/constants/kusd';
import { strings, type TextKey } from '~/locales/i18n';
import type { PayToken } from '~/selectors/payTokens';
import { AppLogger } from '~/util/logger';
import { initiateCustomConversion } from '../conversion/initiateConversion';
import { MoneyConvertStablecoinsTestIds as ids } from '../testIds';
import { ConversionTokenRow } from './ConversionTokenRow';

/**
 * Translation keys rather than texts, so they are looked up at render; they also serve as React
 * keys and must stay distinct.
 */
const FEATURES: readonly TextKey[] = [
  'money.convert_stablecoins.tag_dollar',
  'money.convert_stablecoins.tag_same_network',
  'money.convert_stablecoins.tag_any_time',
  'money.convert_stablecoins.tag_own_keys',
];
/**
 * Limits the heading icons alone: of 6 tokens, 4 get an icon and all 6 get a row.
 */
const MOST_ICONS = 4;

/** Offers to convert the user's stablecoins to kUSD. */
export function MoneyConvertStablecoins({ tokens }: { tokens: readonly PayToken[] }) {
  const tw = useTailwind();
  // The first element, so the caller's order decides which token the main button converts. It is
  // undefined for an empty list, which hides the button.
  const [dearest] = tokens;
  // The button discards this promise, so a rejection has to be caught here or it would go
  // unhandled.
  const convert = (preferredPaymentToken: PayToken) =>
    initiateCustomConversion({ preferredPaymentToken }).catch((error) =>
      AppLogger.error(error, '[kUSD Conversion] Failed to initiate conversion'),
    );
  // The keys join chain and address because the same token address can occur on more than one
  // chain.
  return (
    <View testID={ids.CONTAINER} style={tw('gap-4 py-6')}>
      <View style={tw('flex-row items-center justify-between gap-4')}>
        <Text variant={TextVariant.HeadingSm} accessibilityRole="header" twClassName="shrink">
          {strings('money.convert_stablecoins.title')}
        </Text>
        <View aria-hidden testID={ids.TOKEN_ICONS} style={tw('flex-row gap-1')}>
          {tokens.slice(0, MOST_ICONS).map(({ address, chainId, image, symbol }) => (
            <TokenAvatar
              key={`${chainId}${address}`}
              address={address}
              chainId={chainId}
              name={symbol}
              image={image}
              size="sm"
              hasBadge={false}
            />
          ))}
        </View>
      </View>
      <Description />
      <FeatureTags />
      <View>
        {tokens.map((token) => (
          <ConversionTokenRow key={`${token.chainId}${token.address}`} token={token} />
        ))}
      </View>
      {dearest ? (
        <Button size="lg" isFullWidth onPress={() => void convert(dearest)}>
          {strings('money.convert_stablecoins.button')}
        </Button>
      ) : null}
    </View>
  );
}

function Description() {
  return (
    <Text color={TextColor.TextAlternative} testID={ids.DESCRIPTION}>
      {strings('money.convert_stablecoins.description_prefix')}
      <Text color={TextColor.SuccessDefault} fontWeight={FontWeight.Medium}>
        {strings('money.convert_stablecoins.description_bonus', { percentage: KUSD_CONVERSION_APY })}
      </Text>
      {strings('money.convert_stablecoins.description_suffix')}
    </Text>
  );
}

function FeatureTags() {
  const tw = useTailwind();
  const { themeAppearance } = useTheme();
  // A 4% tint, white on the dark theme and black otherwise, so that the tag stands out slightly
  // from the background.
  const backgroundColor = themeAppearance === 'dark' ? 'rgba(255, 255, 255, 0.04)' : 'rgba(0, 0, 0, 0.04)';
  return (
    <View testID={ids.FEATURE_TAGS} style={tw('flex-row flex-wrap gap-2')}>
      {FEATURES.map((key) => (
        <Tag
          key={key}
          startAccessory={<Icon name="CheckBold" size={IconSize.Xs} color={IconColor.SuccessDefault} />}
          style={{ backgroundColor }}
        >
          {strings(key)}
        </Tag>
      ))}
    </View>
  );
}
