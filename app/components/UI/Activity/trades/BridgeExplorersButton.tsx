import type { BridgeHistoryItem } from '@nembra/bridge-status-controller';
import { Button } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { ActivityDetailsSelectorsIDs } from '../testIds';

const { MODALS } = RouteNames.BRIDGE;

/** Opens a bridge in a block explorer. A sheet asks which of its two networks to show. */
export function BridgeExplorersButton({ trade, isQuiet }: { trade: BridgeHistoryItem; isQuiet: boolean }) {
  const { navigate } = useNavigation<NavigationReference>();
  const evmTxMeta = { id: trade.txMetaId ?? trade.actionId, hash: trade.status.srcChain.txHash };
  return (
    <Button
      variant={isQuiet ? 'tertiary' : 'secondary'}
      size="lg"
      isFullWidth
      endIconName="Export"
      testID={ActivityDetailsSelectorsIDs.BLOCK_EXPLORER_BUTTON}
      onPress={() =>
        navigate(MODALS.ROOT, { screen: MODALS.TRANSACTION_DETAILS_BLOCK_EXPLORER, params: { evmTxMeta } })
      }
    >
      {strings('bridge_transaction_details.view_on_block_explorer')}
    </Button>
  );
}
