/*
 * Turns a rating's type and findings into what the UI shows. getResultTypeConfig picks icon,
 * color, texts and badge from one table, and getFeatureTags picks which findings to name and how
 * many. isUnsafeResultType decides whether an action needs a warning first. Types and finding ids
 * come from the service, so both lookups accept arbitrary strings: an unknown type is treated as
 * unreadable and an unknown finding is dropped.
 */
import { UNREADABLE_VERDICT } from '@nembra/api-platform-client';
import { SecurityDataType } from '@nembra/bridge-controller';
import type { IconColor, IconName } from '@nembra/design-system';
import { strings } from '~/locales/i18n';

export type ResultTypeConfig = {
  label: string;
  icon: IconName;
  iconColor: IconColor;
  /** Title and description of the warning before the user acts on the token. */
  sheetTitle?: string;
  /**
   * A function, because the text contains the token's symbol, which the table does not know.
   */
  getSheetDescription?: (token: string) => string;
  /** Set only for ratings that need attention. */
  badge?: { icon: IconName; iconColor: IconColor };
};

type Drawing = { icon: IconName; iconColor: IconColor; hasBadge?: boolean };

/**
 * Each key is also part of the translation keys, so a new type needs its result, sheet title and
 * sheet description texts. `satisfies` checks the entries while keeping the literal keys for
 * KnownType.
 */
const DRAWINGS = {
  [SecurityDataType.Verified]: { icon: 'SecurityTick', iconColor: 'success-default' },
  [SecurityDataType.Benign]: { icon: 'SecurityTick', iconColor: 'icon-default' },
  [SecurityDataType.Warning]: { icon: 'Danger', iconColor: 'warning-default', hasBadge: true },
  [SecurityDataType.Spam]: { icon: 'Danger', iconColor: 'warning-default', hasBadge: true },
  [SecurityDataType.Malicious]: { icon: 'SecurityCross', iconColor: 'error-default', hasBadge: true },
  // The rating could not be read, so the token does not count as safe.
  [UNREADABLE_VERDICT]: { icon: 'Question', iconColor: 'warning-default' },
} as const satisfies Record<string, Drawing>;
type KnownType = keyof typeof DRAWINGS;

/** How to show a rating. An unknown type may be the worst one, so it counts as unreadable. */
export function getResultTypeConfig(resultType: string | undefined): ResultTypeConfig {
  // An empty string counts as no rating too. This result has no sheet texts, which
  // useTokenActionGuard takes as nothing to warn about.
  if (!resultType) {
    return { label: strings('security_trust.result.none'), icon: 'Info', iconColor: 'icon-alternative' };
  }
  // Object.hasOwn ignores inherited names, so a type such as "toString" becomes unreadable instead
  // of matching a method of the object.
  const type = Object.hasOwn(DRAWINGS, resultType) ? (resultType as KnownType) : UNREADABLE_VERDICT;
  const { icon, iconColor, hasBadge }: Drawing = DRAWINGS[type];
  // Verified has its own badge icon and color. Other types with hasBadge reuse their main icon,
  // and the rest get no badge.
  const badge = type === 'Verified' ? ({ icon: 'VerifiedFilled', iconColor: 'info-default' } as const) : undefined;
  return {
    label: strings(`security_trust.result.${type}`),
    icon,
    iconColor,
    sheetTitle: strings(`security_trust.sheet.${type}.title`),
    getSheetDescription: (token) => strings(`security_trust.sheet.${type}.description`, { token }),
    badge: badge ?? (hasBadge ? { icon, iconColor } : undefined),
  };
}

/**
 * Lists the good types instead of the bad ones, so an unreadable or new type counts as unsafe.
 * Undefined, meaning no rating, does not.
 */
export const isUnsafeResultType = (resultType: string | undefined): boolean =>
  resultType !== undefined && resultType !== SecurityDataType.Verified && resultType !== SecurityDataType.Benign;

type Severity = 'Malicious' | 'Warning' | 'Spam';

/** Negative findings by their id. Each value is also the key of its text. */
const NEGATIVE_FEATURES = {
  HONEYPOT: 'Malicious',
  IMPERSONATOR: 'Malicious',
  KNOWN_MALICIOUS: 'Malicious',
  RUGPULL: 'Malicious',
  TRANSFERS_BLOCKED: 'Malicious',
  WASH_TRADED: 'Malicious',
  CONCENTRATED_SUPPLY: 'Warning',
  HIGH_BUY_FEE: 'Warning',
  HIGH_SELL_FEE: 'Warning',
  HIGH_TRANSFER_FEE: 'Warning',
  MINTABLE: 'Warning',
  OWNER_CAN_PAUSE: 'Warning',
  UNLOCKED_LIQUIDITY: 'Warning',
  UNVERIFIED_CONTRACT: 'Warning',
  AIRDROP_PATTERN: 'Spam',
  SPAM_TEXT: 'Spam',
} as const satisfies Record<string, Severity>;

const POSITIVE_FEATURES = [
  'HIGH_REPUTATION_TOKEN',
  'LISTED_ON_EXCHANGES',
  'LOCKED_LIQUIDITY',
  'NO_TRANSFER_FEE',
  'OWNERSHIP_RENOUNCED',
  'VERIFIED_CONTRACT',
] as const;

/**
 * These limits apply unless showsAll is set.
 */
const MOST_NEGATIVE = 3;
const MOST_POSITIVE = 4;

/** The findings behind a rating, as texts in their order. */
export function getFeatureTags(
  features: readonly { featureId: string }[],
  resultType: string | undefined,
  showsAll = false,
): { tags: { label: string }[]; remainingCount: number } {
  // Malicious tokens name only malicious findings, while Warning and Spam share theirs. Undefined
  // selects the positive findings.
  const counted =
    resultType === 'Malicious'
      ? ['Malicious']
      : resultType === 'Warning' || resultType === 'Spam'
        ? ['Warning', 'Spam']
        : undefined;
  // An empty array from flatMap drops the finding, so labels keep the service's order without
  // gaps.
  const labels = features.flatMap(({ featureId }) => {
    if (counted) {
      const id = Object.hasOwn(NEGATIVE_FEATURES, featureId) && (featureId as keyof typeof NEGATIVE_FEATURES);
      return id && counted.includes(NEGATIVE_FEATURES[id]) ? strings(`security_trust.negative.${id}`) : [];
    }
    const id = POSITIVE_FEATURES.find((name) => name === featureId);
    return id ? strings(`security_trust.positive.${id}`) : [];
  });
  // Five matching negative findings give 3 tags and a remainder of 2, or 5 and 0 with showsAll.
  // Six positive ones give 4 tags, and the remainder stays 0.
  const most = showsAll ? labels.length : counted ? MOST_NEGATIVE : MOST_POSITIVE;
  return {
    tags: labels.slice(0, most).map((label) => ({ label })),
    remainingCount: counted ? Math.max(labels.length - most, 0) : 0,
  };
}
