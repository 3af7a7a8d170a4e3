import {
  type ClaimDetails,
  type SeasonReward,
  SeasonRewardType,
  type UnlockedReward,
} from '@nembra/rewards-controller';
import { strings } from '~/locales/i18n';
import type { RouteNames, RouteParams } from '~/navigation/routes';
import { validateEmail } from '../utils/formatUtils';

export type EndOfSeasonClaimParams = RouteParams[typeof RouteNames.MODAL.REWARDS_END_OF_SEASON_CLAIM_BOTTOM_SHEET];

/**
 * Returns what the sheet of an end-of-season reward shows and asks for. Undefined for a reward that is claimed
 * elsewhere.
 */
export function getEndOfSeasonClaimParams(
  unlocked: UnlockedReward,
  { id, name, rewardType, longUnlockedDescription }: SeasonReward,
): EndOfSeasonClaimParams | undefined {
  const common = { rewardId: unlocked.id, seasonRewardId: id, title: name, rewardType };
  switch (rewardType) {
    case SeasonRewardType.METAL_CARD:
      return {
        ...common,
        description: strings('rewards.metal_card_claim.description'),
        contactInfo: strings('rewards.metal_card_claim.contact_info'),
        showEmail: 'required',
        showTelegram: 'optional',
      };
    case SeasonRewardType.NANSEN:
    case SeasonRewardType.OTHERSIDE:
      return { ...common, description: longUnlockedDescription, url: unlocked.claim?.data?.url };
    case SeasonRewardType.TIVRA_TOKENS:
      return { ...common, showAccount: true };
    default:
      return undefined;
  }
}

/** Whether the typed email address is acceptable. */
export function isEmailUsable(email: string, showEmail: EndOfSeasonClaimParams['showEmail']): boolean {
  const typed = email.trim();
  if (!showEmail || (showEmail === 'optional' && !typed)) return true;
  return validateEmail(typed);
}

type Typed = { email: string; telegram: string; recipientAddress: string | undefined };

/** Returns the data for the claim. Undefined if an address is missing, because the tokens would be lost. */
export function getClaimDetails(
  rewardType: string,
  { email, telegram, recipientAddress }: Typed,
): ClaimDetails | undefined {
  if (rewardType === SeasonRewardType.TIVRA_TOKENS)
    return recipientAddress ? { data: { recipientAddress } } : undefined;
  const telegramHandle = telegram.trim();
  return { data: { email: email.trim(), ...(telegramHandle && { telegramHandle }) } };
}
