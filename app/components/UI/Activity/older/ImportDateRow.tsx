import { Icon, IconColor, IconSize, Text, TextColor, TextVariant, Touchable, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { formatDateAndTime } from '~/util/intl';
import { createNavigationDetails } from '~/util/navigation/navUtils';
import { ListItem } from '../row/ListItem';

const createImportWalletTipNavDetails = createNavigationDetails(
  RouteNames.MODAL.ROOT_MODAL_FLOW,
  RouteNames.SHEET.IMPORT_WALLET_TIP,
);

const QUIET = { variant: TextVariant.BodySm, color: TextColor.TextAlternative };

/** Separates the items since the account was added from the older ones. */
export function ImportDateRow({ timestamp }: { timestamp: number }) {
  const tw = useTailwind();
  const { navigate } = useNavigation<NavigationReference>();
  return (
    <ListItem>
      <Touchable
        accessibilityRole="button"
        onPress={() => navigate(...createImportWalletTipNavDetails())}
        style={tw('min-h-12 flex-row items-center justify-between gap-3')}
      >
        <Text {...QUIET} twClassName="shrink">
          {strings('transactions.import_wallet_row')}{' '}
          <Icon name="Info" size={IconSize.Sm} color={IconColor.IconAlternative} />
        </Text>
        <Text {...QUIET}>{formatDateAndTime(timestamp)}</Text>
      </Touchable>
    </ListItem>
  );
}
