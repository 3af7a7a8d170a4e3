/*
 * Renders a list row with fixed zero amounts: it reads no balance, so the caller must show it only
 * to a user without kUSD. The fiat zero is formatted in the user's current currency, and a press
 * opens the token details with the prepared kUSD asset.
 */
import { ListItem } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useSelector } from 'react-redux';
import { TOKEN_LIST_LINKS } from '~/components/UI/Tokens';
import { KUSD_TOKEN } from '~/constants/kusd';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { selectCurrentCurrency } from '~/selectors/currencyRateController';
import { TokenDetailsSource } from '~/util/assets';
import { useFormatters } from '~/util/intl';
import { MoneyKusdEmptyBalanceRowTestIds as ids } from '../testIds';
import { KusdAvatar } from './KusdAvatar';
import { KUSD_MAINNET_ASSET_FOR_DETAILS } from './kusdAsset';

/** The kUSD row for a user who has none. */
export function KusdEmptyBalanceRow() {
  const { navigate } = useNavigation<NavigationReference>();
  const { formatCurrency } = useFormatters();
  const currency = useSelector(selectCurrentCurrency);
  // The optional call in onPress means that a press does nothing when TOKEN_LIST_LINKS has no
  // token entry.
  return (
    <ListItem
      testID={ids.CONTAINER}
      onPress={() => TOKEN_LIST_LINKS.token?.(navigate, KUSD_MAINNET_ASSET_FOR_DETAILS, TokenDetailsSource.Unknown)}
      avatar={<KusdAvatar />}
      title={KUSD_TOKEN.name}
      description={`0 ${KUSD_TOKEN.symbol}`}
      descriptionProps={{ testID: ids.NATIVE_BALANCE }}
      value={formatCurrency(0, currency)}
      valueProps={{ testID: ids.FIAT_BALANCE }}
    />
  );
}
