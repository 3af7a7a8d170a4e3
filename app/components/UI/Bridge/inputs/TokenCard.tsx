import type { BridgeToken } from '@nembra/bridge-controller';
import {
  FontWeight,
  Icon,
  IconColor,
  Skeleton,
  Text,
  TextColor,
  TextVariant,
  Touchable,
  useIsTextEnlarged,
  useTailwind,
} from '@nembra/design-system';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { AmountFigure, useKeyHeights } from '~/components/UI/AmountEntry';
import { TokenAvatar } from '~/components/UI/Tokens';
import { strings } from '~/locales/i18n';
import { selectNetworkConfigurationByChainId } from '~/selectors/networkController';
import type { RootState } from '~/store/types';

/** The share of the card's width for the amount, beside the token. */
const FIGURE_SHARE = 0.52;

type TokenCardProps = {
  /** The heading of the card, such as "You pay". */
  label: string;
  token: BridgeToken | undefined;
  /** With a point as decimal separator. */
  amount: string | undefined;
  prefix?: string;
  isLoading?: boolean;
  hasCaret?: boolean;
  hasError?: boolean;
  /** The amount's value, shown after the label. */
  worth?: ReactNode;
  balance?: string;
  onPressAmount?(): void;
  onPressToken(): void;
  /** Smaller, for use beside a third card. */
  isCompact?: boolean;
  testID: string;
  amountTestID: string;
  tokenTestID: string;
  children?: ReactNode;
};

/** One side of a trade: the amount, the token, and its balance. */
export function TokenCard({
  label,
  token,
  amount,
  prefix,
  isLoading,
  hasCaret = false,
  hasError,
  worth,
  balance,
  onPressAmount,
  onPressToken,
  isCompact,
  testID,
  amountTestID,
  tokenTestID,
  children,
}: TokenCardProps) {
  const tw = useTailwind();
  const isEnlarged = useIsTextEnlarged();
  const { isShort, figure: height } = useKeyHeights();
  const network = useSelector(
    (state: RootState) => token && selectNetworkConfigurationByChainId(state, token.chainId)?.name,
  );
  const figure = isLoading ? (
    <View style={[tw('justify-center'), { height }]}>
      <Skeleton height={36} width={120} />
    </View>
  ) : (
    <AmountFigure
      text={amount ?? ''}
      prefix={prefix}
      hasCaret={hasCaret}
      hasError={hasError}
      widthShare={isEnlarged ? 1 : FIGURE_SHARE}
      testID={amountTestID}
    />
  );
  return (
    <View testID={testID} style={tw('rounded-xl bg-section px-4', isCompact || isShort ? 'py-2' : 'pb-4 pt-2')}>
      <View style={tw(isEnlarged ? '' : 'flex-row items-center gap-3')}>
        <View style={tw(isEnlarged ? '' : 'shrink grow basis-0')}>
          {onPressAmount ? (
            <Touchable accessibilityHint={strings('bridge.edit_amount')} onPress={onPressAmount} pressedStyle={{}}>
              {figure}
            </Touchable>
          ) : (
            figure
          )}
        </View>
        <Touchable
          testID={tokenTestID}
          accessibilityLabel={[label, token?.symbol ?? strings('bridge.choose_token'), network]
            .filter(Boolean)
            .join(', ')}
          onPress={onPressToken}
          style={tw('shrink-0 flex-row items-center gap-3 rounded-xl py-2', !isEnlarged && 'max-w-[48%]')}
          pressedStyle={tw('bg-muted-pressed')}
        >
          {token ? (
            <TokenAvatar
              address={token.address}
              chainId={token.chainId}
              name={token.name ?? token.symbol}
              image={token.image}
            />
          ) : null}
          <View style={tw('shrink')}>
            <Text fontWeight={FontWeight.Medium} numberOfLines={1}>
              {token?.symbol ?? strings('bridge.choose_token')}
            </Text>
            {network ? (
              <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} numberOfLines={1}>
                {network}
              </Text>
            ) : null}
          </View>
          <Icon name="ArrowDown" color={IconColor.IconAlternative} />
        </Touchable>
      </View>
      <View style={tw('min-h-8 flex-row flex-wrap items-center justify-between gap-x-3')}>
        <View style={tw('shrink-0 flex-row items-center gap-1.5')}>
          <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} numberOfLines={1}>
            {label}
          </Text>
          {worth}
        </View>
        {balance ? (
          <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} numberOfLines={1} twClassName="shrink">
            {strings('bridge.balance', { balance })}
          </Text>
        ) : null}
      </View>
      {children}
    </View>
  );
}
