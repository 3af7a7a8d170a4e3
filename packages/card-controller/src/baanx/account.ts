import { correctedNow } from '@nembra/controller-host';
import { detail } from '@nembra/primitives';
import * as v from 'valibot';
import { listLimitAlerts } from '../limitAlerts';
import {
  type CardAccountStatus,
  type CardAction,
  type CardAlert,
  type CardDetails,
  type CardShippingAddress,
  CardStatus,
  CardType,
  type FundingAsset,
  FundingAssetStatus,
} from '../records';

const text = detail(v.nullable(v.string()));

export const UserSchema = v.object({
  id: text,
  firstName: text,
  lastName: text,
  email: text,
  phoneNumber: text,
  phoneCountryCode: text,
  verificationState: text,
  addressLine1: text,
  addressLine2: text,
  city: text,
  usState: text,
  zip: text,
  mailingAddressLine1: text,
  mailingAddressLine2: text,
  mailingCity: text,
  mailingUsState: text,
  mailingZip: text,
  countryOfResidence: text,
  countryOfNationality: text,
  createdAt: text,
});
/** The user as the issuer knows them. */
export type CardUser = v.InferOutput<typeof UserSchema>;

export const CardStatusSchema = v.object({
  id: v.string(),
  status: v.string(),
  type: detail(v.string()),
  panLast4: text,
  holderName: text,
});

const STATUSES: Record<string, CardStatus | undefined> = CardStatus;
const TYPES: Record<string, CardType | undefined> = CardType;

export function mapCardDetails({ id, status, type, panLast4, holderName }: v.InferOutput<typeof CardStatusSchema>) {
  // A card with an unknown status is shown as blocked, as it may not work.
  const known = STATUSES[status.toUpperCase()] ?? CardStatus.BLOCKED;
  return {
    id,
    status: known,
    type: TYPES[type?.toUpperCase() ?? ''] ?? CardType.VIRTUAL,
    lastFour: panLast4 ?? '',
    holderName: holderName ?? '',
    isFreezable: known === CardStatus.ACTIVE || known === CardStatus.FROZEN,
  } satisfies CardDetails;
}

export function mapAccountStatus(user: CardUser, card: CardDetails | null): CardAccountStatus {
  const { firstName, lastName, usState, countryOfResidence, createdAt } = user;
  return {
    verificationStatus: user.verificationState ?? null,
    provisioningEligible: card?.status === CardStatus.ACTIVE && isAccountEligibleForProvisioning(createdAt),
    holderName: firstName ? `${firstName} ${lastName ?? ''}`.trim() : null,
    shippingAddress: buildShippingAddress(user),
    countryOfResidence: countryOfResidence?.toUpperCase() ?? null,
    usState: usState?.toUpperCase() ?? null,
    createdAt: createdAt ?? null,
  };
}

/** Where the issuer sends a card: the mailing address if there is a whole one, otherwise the home address. */
function buildShippingAddress(user: CardUser): CardShippingAddress | null {
  const { mailingAddressLine1, mailingAddressLine2, mailingCity, mailingUsState, mailingZip } = user;
  const [line1, line2, city, state, zip] =
    mailingAddressLine1 && mailingCity && mailingZip
      ? [mailingAddressLine1, mailingAddressLine2, mailingCity, mailingUsState, mailingZip]
      : [user.addressLine1, user.addressLine2, user.city, user.usState, user.zip];
  if (!line1) return null;
  return {
    line1,
    ...(line2 && { line2 }),
    city: city ?? '',
    ...(state && { state }),
    postalCode: zip ?? '',
    country: user.countryOfResidence ?? '',
  };
}

/**
 * An account is complete once the issuer reports its creation date. Then its card can be added to the phone's wallet.
 */
const isAccountEligibleForProvisioning = (createdAt: string | null | undefined) =>
  Date.parse(createdAt ?? '') <= correctedNow();

export function buildAlerts(
  primary: FundingAsset | null,
  card: CardDetails | null,
  account: CardAccountStatus | null,
): CardAlert[] {
  const alerts: CardAlert[] = [];
  const status = account?.verificationStatus;
  if (status === 'PENDING' || status === 'UNVERIFIED') alerts.push({ type: 'kyc_pending', dismissable: false });
  if (status === 'VERIFIED' && !card && primary) alerts.push({ type: 'card_provisioning', dismissable: false });
  return [...alerts, ...listLimitAlerts(primary, card)];
}

export function buildActions(
  primary: FundingAsset | null,
  card: CardDetails | null,
  account: CardAccountStatus | null,
): CardAction[] {
  const isVerified = account?.verificationStatus === 'VERIFIED';
  if (isVerified && (!primary || (card && primary.status === FundingAssetStatus.Inactive))) {
    return [{ type: 'enable_card' }];
  }
  return card && card.status !== CardStatus.BLOCKED && primary ? [{ type: 'add_funds', enabled: true }] : [];
}
