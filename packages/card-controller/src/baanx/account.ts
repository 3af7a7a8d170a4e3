import { correctedNow } from '@nembra/controller-host';
import { detail } from '@nembra/primitives';
import * as v from 'valibot';
import { listLimitAlerts } from '../limitAlerts';
import {
  type CardAccountStatus,
  type CardAction,
  type CardAlert,
  type CardDetails,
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
  const { firstName, lastName, addressLine1, addressLine2, city, usState, zip, countryOfResidence, createdAt } = user;
  return {
    verificationStatus: user.verificationState ?? null,
    provisioningEligible: card?.status === CardStatus.ACTIVE && isAccountEligibleForProvisioning(createdAt),
    holderName: firstName ? `${firstName} ${lastName ?? ''}`.trim() : null,
    shippingAddress: addressLine1
      ? {
          line1: addressLine1,
          ...(addressLine2 && { line2: addressLine2 }),
          city: city ?? '',
          ...(usState && { state: usState }),
          postalCode: zip ?? '',
          country: countryOfResidence ?? '',
        }
      : null,
    countryOfResidence: countryOfResidence?.toUpperCase() ?? null,
    usState: usState?.toUpperCase() ?? null,
    createdAt: createdAt ?? null,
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
