/*
 * Draws one protocol as a list row with its token symbols and its total, and hands the whole group
 * to the details screen on a press. The total is shown plainly, with a note that it is only partly
 * priced, or as a dash.
 */
import type { DeFiProtocolGroup } from '@nembra/defi-positions-controller';
import { ListItem } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectDeFiPositionsV2SectionEnabled } from '~/selectors/featureFlagController/defi';
import { DeFiTestIds } from '../testIds';
import { usePrivateAmounts } from '../usePrivateAmounts';
import { ProtocolAvatar } from './ProtocolAvatar';

/** The user's total in one protocol. A press opens the positions. */
export function ProtocolRow({ protocol }: { protocol: DeFiProtocolGroup }) {
  const { navigate } = useNavigation<NavigationReference>();
  const isV2 = useSelector(selectDeFiPositionsV2SectionEnabled);
  const { formatValue } = usePrivateAmounts();
  // The set drops repeated symbols and keeps the order of first appearance, so ETH, USDC, ETH
  // becomes "ETH, USDC".
  const symbols = [...new Set(protocol.positions.map(({ symbol }) => symbol))];
  // True only if no position has a value. With `hasUnpriced` set and one of two positions priced,
  // the row shows the total and the partly priced note.
  const isWorthUnknown =
    protocol.hasUnpriced && protocol.positions.every(({ marketValue }) => marketValue === undefined);
  // The version decides the param's name, and the details screen accepts either.
  const open = () =>
    navigate(
      RouteNames.DEFI_PROTOCOL_POSITION_DETAILS,
      isV2 ? { protocolPositionGroup: protocol } : { protocolAggregate: protocol },
    );
  return (
    <ListItem
      testID={DeFiTestIds.PROTOCOL(protocol.groupId)}
      onPress={open}
      avatar={<ProtocolAvatar protocol={protocol} />}
      title={protocol.name}
      description={symbols.join(', ')}
      value={isWorthUnknown ? '—' : formatValue(protocol.marketValue)}
      subvalue={protocol.hasUnpriced && !isWorthUnknown ? strings('defi_positions.partly_priced') : undefined}
    />
  );
}
