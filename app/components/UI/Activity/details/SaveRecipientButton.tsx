import { type ActivityItem, getLocalGroup } from '@nembra/activity-formatting';
import { Button } from '@nembra/design-system';
import { getHexEvmChainId, safeToChecksumAddress } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { LOWER_CASED_BURN_ADDRESSES } from '~/constants/burnAddresses';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { useAddressNames } from '../source/useAddressNames';
import { ActivityDetailsSelectorsIDs } from '../testIds';

/**
 * Offers to save a recipient that has no name yet. Only for payments made by this wallet: any contract can add a
 * transfer to a look-alike address to an account's history. Not for orders of the VORN programme: money sent to its
 * address again would pay for nothing.
 */
export function SaveRecipientButton({ item, to }: { item: ActivityItem; to: string | undefined }) {
  const { navigate } = useNavigation<NavigationReference>();
  const getName = useAddressNames();
  const address = safeToChecksumAddress(to);
  const payment = getLocalGroup(item)?.initialTransaction;
  if (item.type !== 'send' || !payment || payment.transferInformation?.payment || !address) return null;
  if (getName(address, item.chainId) || LOWER_CASED_BURN_ADDRESSES.includes(address.toLowerCase())) return null;
  const chainId = getHexEvmChainId(item.chainId);
  return (
    <Button
      variant="secondary"
      isFullWidth
      startIconName="UserPlus"
      testID={ActivityDetailsSelectorsIDs.SAVE_CONTACT_BUTTON}
      onPress={() => navigate(RouteNames.SETTINGS.CONTACT_FORM, { mode: 'add', address, chainId })}
    >
      {strings('activity_details.save_contact')}
    </Button>
  );
}
