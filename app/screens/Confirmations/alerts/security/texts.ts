/*
 * Turns the reason of a security response into the texts of the banner and the confirmation, and
 * picks which amount goes with it. Each function looks the reason up in a table and falls back to
 * a general text, so an unknown reason still gives a readable message. The tables hold translation
 * keys, which are translated at the time of the call and so follow the current language.
 */
import { Reason } from '~/constants/securityAlerts';
import { strings, type TextKey } from '~/locales/i18n';

// Maps, because a reason is an unchecked text of the service, which could name a property of Object.
const byReason = <Value>(table: Partial<Record<Reason, Value>>) => new Map<string, Value>(Object.entries(table));

const DEFAULT_TITLE_I18N_KEY: TextKey = 'blockaid_banner.title.suspicious';
/**
 * Lists only the reasons that differ from the default title; the farming of approvals, for
 * example, has no entry and shows the default.
 */
const REASON_TITLE_I18N_KEY_MAP = byReason<TextKey>({
  [Reason.failed]: 'blockaid_banner.title.failed',
  [Reason.requestInProgress]: 'blockaid_banner.title.in_progress',
  [Reason.maliciousDomain]: 'blockaid_banner.title.site',
  [Reason.rawNativeTokenTransfer]: 'blockaid_banner.title.address',
  [Reason.transferFarming]: 'blockaid_banner.title.address',
  [Reason.transferFromFarming]: 'blockaid_banner.title.address',
});

const DEFAULT_DESCRIPTION_I18N_KEY: TextKey = 'blockaid_banner.description.other';
const REASON_DESCRIPTION_I18N_KEY_MAP = byReason<TextKey>({
  [Reason.approvalFarming]: 'blockaid_banner.description.approval',
  [Reason.blurFarming]: 'blockaid_banner.description.marketplace',
  [Reason.failed]: 'blockaid_banner.description.failed',
  [Reason.maliciousDomain]: 'blockaid_banner.description.site',
  [Reason.permitFarming]: 'blockaid_banner.description.approval',
  [Reason.rawNativeTokenTransfer]: 'blockaid_banner.description.transfer',
  [Reason.rawSignatureFarming]: 'blockaid_banner.description.signature',
  [Reason.requestInProgress]: 'blockaid_banner.description.in_progress',
  [Reason.seaportFarming]: 'blockaid_banner.description.marketplace',
  [Reason.setApprovalForAllFarming]: 'blockaid_banner.description.collection',
  [Reason.tradeOrderFarming]: 'blockaid_banner.description.order',
  [Reason.transferFarming]: 'blockaid_banner.description.transfer',
  [Reason.transferFromFarming]: 'blockaid_banner.description.transfer',
});

/**
 * Each reason here also has a plain description above, which is used when the amount is unknown.
 * Reasons without an entry, such as `setApprovalForAllFarming`, keep their plain text even if an
 * amount is passed.
 */
const REASON_DESCRIPTION_WITH_AMOUNT_I18N_KEY_MAP = byReason<TextKey>({
  [Reason.approvalFarming]: 'blockaid_banner.description.approval_with_amount',
  [Reason.permitFarming]: 'blockaid_banner.description.approval_with_amount',
  [Reason.rawNativeTokenTransfer]: 'blockaid_banner.description.transfer_with_amount',
  [Reason.transferFarming]: 'blockaid_banner.description.transfer_with_amount',
  [Reason.transferFromFarming]: 'blockaid_banner.description.transfer_with_amount',
});

/**
 * Both reasons share one description, and the name fills its placeholder. A reason added here
 * needs a description that takes `marketplace`.
 */
const REASON_MARKETPLACE_NAME_MAP = byReason({ [Reason.blurFarming]: 'Blur', [Reason.seaportFarming]: 'OpenSea' });

const REASON_REQUEST_TYPE_I18N_KEY_MAP = byReason<TextKey>({
  [Reason.approvalFarming]: 'blockaid_banner.request_type.approval',
  [Reason.permitFarming]: 'blockaid_banner.request_type.approval',
  [Reason.setApprovalForAllFarming]: 'blockaid_banner.request_type.approval',
  [Reason.rawSignatureFarming]: 'blockaid_banner.request_type.signature',
  [Reason.rawNativeTokenTransfer]: 'blockaid_banner.request_type.transfer',
  [Reason.transferFarming]: 'blockaid_banner.request_type.transfer',
  [Reason.transferFromFarming]: 'blockaid_banner.request_type.transfer',
});

/**
 * For these reasons the loss is what the approval allows, not what the request itself transfers.
 * Typed as strings so that an unchecked reason can be looked up.
 */
const BLOCKAID_APPROVAL_REASONS = new Set<string>([
  Reason.approvalFarming,
  Reason.permitFarming,
  Reason.setApprovalForAllFarming,
]);

export function getBlockaidBannerTitle(reason: string): string {
  return strings(REASON_TITLE_I18N_KEY_MAP.get(reason) ?? DEFAULT_TITLE_I18N_KEY);
}

export function getBlockaidBannerDescription(reason: string, amount?: string | null): string {
  const plain = REASON_DESCRIPTION_I18N_KEY_MAP.get(reason) ?? DEFAULT_DESCRIPTION_I18N_KEY;
  const marketplace = REASON_MARKETPLACE_NAME_MAP.get(reason);
  // Marketplace descriptions take a name and no amount, so an amount passed along with them is
  // ignored.
  if (marketplace) return strings(plain, { marketplace });
  const withAmount = REASON_DESCRIPTION_WITH_AMOUNT_I18N_KEY_MAP.get(reason);
  // A null, missing or empty amount selects the plain text, as does a reason that has no variant
  // with an amount.
  return amount && withAmount ? strings(withAmount, { amount }) : strings(plain);
}

/**
 * Unlike the banner description, this shows an amount for any reason, because both messages are
 * general and only the request type varies. A reason without a type, such as `maliciousDomain`, is
 * simply called a request.
 */
export function getBlockaidConfirmModalMessage(reason: string, amount?: string | null): string {
  const requestType = strings(REASON_REQUEST_TYPE_I18N_KEY_MAP.get(reason) ?? 'blockaid_banner.request_type.request');
  return amount
    ? strings('alert_system.confirm_modal.blockaid_message_with_amount', { requestType, amount })
    : strings('alert_system.confirm_modal.blockaid_message', { requestType });
}

/**
 * There is no fallback from one amount to the other. For `approvalFarming` with an amount of "2
 * ABC" and no approval amount the result is null, since "2 ABC" would understate what the approval
 * exposes; for `transferFarming` the same arguments give "2 ABC".
 */
export function getBlockaidModalAmount(reason: string, amount?: string, approvalAmount?: string): string | null {
  return (BLOCKAID_APPROVAL_REASONS.has(reason) ? approvalAmount : amount) ?? null;
}
