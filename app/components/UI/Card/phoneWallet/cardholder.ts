import type { CardUser } from '@nembra/card-controller';
import type { PhoneWalletAddress } from '~/platform/phone-wallet';

/** Returns the name in a form that the phone's wallet accepts: English letters, digits and spaces. */
export function buildCardholderName(user: Partial<CardUser> | null | undefined, fallback = 'Card Holder'): string {
  const names = [user?.firstName, user?.lastName].map((name) =>
    (name ?? '')
      .trim()
      .normalize('NFD')
      .replace(/[\u0300-\u036f]/g, '')
      .replace(/[^a-z\d ]/gi, ''),
  );
  return names.filter(Boolean).join(' ') || fallback;
}

export function buildProvisioningUserAddress(
  user: Partial<CardUser> | null | undefined,
  name: string,
): PhoneWalletAddress | undefined {
  const { addressLine1, addressLine2, city, usState, zip } = user ?? {};
  if (!addressLine1 || !city || !zip) return undefined;
  return {
    name,
    addressOne: addressLine1,
    addressTwo: addressLine2 || undefined,
    locality: city,
    administrativeArea: usState ?? '',
    postalCode: zip,
    countryCode: 'US',
    phoneNumber: formatE164PhoneNumber(user?.phoneNumber, user?.phoneCountryCode),
  };
}

type Text = string | null | undefined;

function formatE164PhoneNumber(phoneNumber: Text, countryCode: Text): string {
  const digits = phoneNumber?.replace(/\D/g, '');
  return digits ? `+${countryCode?.replace(/\D/g, '') ?? ''}${digits}` : '';
}
