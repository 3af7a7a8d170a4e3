/*
 * Draws one protocol's positions, grouped by type, under a header with the protocol's name and
 * value. The protocol arrives whole in the route's params and not from the store, so a refresh of
 * the store doesn't by itself change what is shown. Each position is mapped to a token and then
 * sorted into its type's group.
 */
import type { DeFiProtocolGroup } from '@nembra/defi-positions-controller';
import { ListItem, Screen, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { View } from 'react-native';
import { TokenAvatar } from '~/components/UI/Tokens';
import { locale, strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { formatWithThreshold } from '~/util/intl';
import { useParams } from '~/util/navigation/navUtils';
import { ProtocolAvatar } from '../list/ProtocolAvatar';
import { DEFI_PROTOCOL_POSITION_DETAILS_BALANCE_TEST_ID, DeFiTestIds } from '../testIds';
import { usePrivateAmounts } from '../usePrivateAmounts';
import {
  type DeFiPositionToken,
  mapDefiProtocolDetailsPositionV2ToToken,
  PositionTypes,
} from './mapDefiProtocolDetailsPositionV2ToToken';

/**
 * Threshold for token amounts only. Values in the user's currency go through `formatValue`, which
 * has its own formatting.
 */
const SMALLEST_AMOUNT = 0.00001;

/** The user's positions in one protocol, for both versions of the service. */
export function DeFiProtocolPositionDetails() {
  const params = useParams<{ protocolPositionGroup?: DeFiProtocolGroup; protocolAggregate?: DeFiProtocolGroup }>();
  // The two versions of the service fill different params, but both carry the same type, so one
  // view serves both. With neither param, nothing is drawn.
  const protocol = params.protocolPositionGroup ?? params.protocolAggregate;
  return protocol ? <DeFiProtocolPositionDetailsV2 protocol={protocol} /> : null;
}

function DeFiProtocolPositionDetailsV2({ protocol }: { protocol: DeFiProtocolGroup }) {
  const tw = useTailwind();
  const { goBack } = useNavigation<NavigationReference>();
  const { formatValue } = usePrivateAmounts();
  const tokens = protocol.positions.map(mapDefiProtocolDetailsPositionV2ToToken);
  // The order of `PositionTypes` sets the order on the screen, whatever the order of the
  // positions. For a reward and two supplies this gives supply with two tokens, stake and borrow
  // with none, and reward with one. The empty groups are dropped before drawing, so no header
  // stands alone.
  const groups = PositionTypes.map((type) => ({ type, tokens: tokens.filter((one) => one.positionType === type) }));
  return (
    <Screen onBack={goBack} testID={DeFiTestIds.DETAILS}>
      <View style={tw('flex-row items-center gap-4 pb-6')}>
        <ProtocolAvatar protocol={protocol} size="xl" />
        <View style={tw('shrink')}>
          <Text variant={TextVariant.HeadingMd} accessibilityRole="header">
            {protocol.name}
          </Text>
          <Text color={TextColor.TextAlternative} testID={DEFI_PROTOCOL_POSITION_DETAILS_BALANCE_TEST_ID}>
            {formatValue(protocol.marketValue)}
          </Text>
        </View>
      </View>
      <View style={tw('h-px bg-border-muted')} />
      {groups
        .filter((group) => group.tokens.length > 0)
        .map((group) => (
          <View key={group.type} style={tw('pt-6')}>
            <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} accessibilityRole="header">
              {strings(`defi_positions.${group.type}`)}
            </Text>
            {group.tokens.map((token) => (
              <PositionRow key={token.key} token={token} />
            ))}
          </View>
        ))}
    </Screen>
  );
}

function PositionRow({ token }: { token: DeFiPositionToken }) {
  const { hide, formatValue } = usePrivateAmounts();
  const { address, chainId, name, symbol, iconUrl, balance, marketValue, positionType } = token;
  // Privacy mode masks the number but leaves the symbol readable.
  const amount = `${hide(formatWithThreshold(balance, SMALLEST_AMOUNT, locale))} ${symbol}`;
  // A borrow is negated for display, so a market value of 50 is shown as minus 50. Only a missing
  // value becomes the dash, in privacy mode too, while 0 is formatted like any other number.
  const value = marketValue === undefined ? '—' : formatValue(positionType === 'borrow' ? -marketValue : marketValue);
  return (
    <ListItem
      isInteractive={false}
      avatar={<TokenAvatar address={address} chainId={chainId} name={name} image={iconUrl || undefined} />}
      title={symbol}
      description={name}
      value={amount}
      subvalue={value}
    />
  );
}
