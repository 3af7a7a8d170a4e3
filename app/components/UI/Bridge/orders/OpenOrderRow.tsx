import type { BridgeToken } from '@nembra/bridge-controller';
import { Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { TokenAvatar } from '~/components/UI/Tokens';
import { OpenOrderRowSelectorsIDs as IDs } from './testIds';

type OpenOrderRowProps = {
  token: BridgeToken;
  title: string;
  /** For example a tag with the order's progress. */
  titleEndAccessory?: ReactNode;
  subtitle: string;
  primaryValue: string;
  secondaryValue?: string;
  primaryColor?: TextColor;
};

export function OpenOrderRow({
  token,
  title,
  titleEndAccessory,
  subtitle,
  primaryValue,
  secondaryValue,
  primaryColor = TextColor.TextDefault,
}: OpenOrderRowProps) {
  const tw = useTailwind();
  const quiet = { variant: TextVariant.BodySm, color: TextColor.TextAlternative } as const;
  return (
    <View testID={IDs.CONTAINER} style={tw('min-h-18 flex-row items-center gap-4')}>
      <TokenAvatar
        address={token.address}
        chainId={token.chainId}
        name={token.name ?? token.symbol}
        image={token.image}
      />
      <View style={tw('flex-1')}>
        <View style={tw('flex-row items-center gap-2')}>
          <Text fontWeight="medium" testID={IDs.TITLE}>
            {title}
          </Text>
          {titleEndAccessory ? <View testID={IDs.TITLE_END_ACCESSORY}>{titleEndAccessory}</View> : null}
        </View>
        <Text {...quiet} testID={IDs.SUBTITLE}>
          {subtitle}
        </Text>
      </View>
      <View style={tw('items-end')}>
        <Text fontWeight="medium" color={primaryColor} testID={IDs.PRIMARY}>
          {primaryValue}
        </Text>
        {secondaryValue ? (
          <Text {...quiet} testID={IDs.SECONDARY}>
            {secondaryValue}
          </Text>
        ) : null}
      </View>
    </View>
  );
}
