import { BannerAlert } from '@nembra/design-system';
import { areAddressesEqual } from '@nembra/primitives';
import { LOWER_CASED_BURN_ADDRESSES } from '~/constants/burnAddresses';
import { strings } from '~/locales/i18n';
import { useSendContext } from '../SendContext';
import { SendRecipientSelectorsIDs } from '../testIds';

/** Warns about an address as soon as it is entered. If money could be lost, the confirmation asks again. */
export function RecipientWarning({ address }: { address: string }) {
  const { fromAccount } = useSendContext();
  const banner = { testID: SendRecipientSelectorsIDs.WARNING, twClassName: 'mb-4' };
  const warning = getRecipientWarning(address, fromAccount?.address);
  if (warning === 'burn') {
    return (
      <BannerAlert
        {...banner}
        severity="danger"
        title={strings('alert_system.burn_address.title')}
        description={strings('alert_system.burn_address.message')}
      />
    );
  }
  if (!warning) return null;
  return <BannerAlert {...banner} severity="warning" description={strings('send.own_address')} />;
}

export function getRecipientWarning(address: string, from: string | undefined): 'burn' | 'own' | undefined {
  if (LOWER_CASED_BURN_ADDRESSES.includes(address.toLowerCase())) return 'burn';
  return areAddressesEqual(address, from) ? 'own' : undefined;
}
