/*
 * Collects the addresses that a transaction or signature deals with, has each one scanned, and
 * turns bad results into alerts. Addresses are gathered on each render, reduced to distinct ones
 * and given chain-specific ids. An effect asks the phishing controller to scan those ids, and the
 * results come back through the store, which renders the hook again. A verdict on the whole
 * request can hold these alerts back, but the scans are requested all the same.
 */
import { AddressScanResultType } from '@nembra/phishing-controller';
import { areAddressesEqual, toCaipAccountId, toEvmCaipChainId } from '@nembra/primitives';
import {
  parseStandardTokenTransactionData,
  readApproval,
  type TransactionParams,
} from '@nembra/transaction-controller';
import { useEffect } from 'react';
import { useSelector } from 'react-redux';
import { ResultType } from '~/constants/securityAlerts';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import { selectInternalAccounts } from '~/selectors/accountsController';
import { selectAddressScanResults } from '~/selectors/phishingController';
import { selectPreferences } from '~/selectors/preferencesController';
import { readTransfer } from '../../request/readTransfer';
import { useConfirmationRequest } from '../../request/useConfirmationRequest';
import { useRequestedCalls } from '../../request/useRequestedCalls';
import { useSignatureRequest } from '../../request/useSignatureRequest';
import { useTransactionMetadataRequest } from '../../request/useTransactionMetadataRequest';
import { getPermit, isRecognizedPermit } from '../../typedData/permits';
import { getBeneficiary } from '../../typedData/signedDeals';
import { useSecurityAlertResponse } from '../security/useSecurityAlertResponse';
import { type Alert, AlertKeys, RowAlertKey, Severity } from '../types';

/**
 * Upper limit on the distinct addresses considered for one request. With 101 of them, the last is
 * not scanned and the warning about too many addresses is added.
 */
const MOST_SCANNED = 100;

/**
 * Without a `field`, an alert about this address belongs to the whole request and not to a row.
 */
type Party = { address: string; field?: RowAlertKey };

/** Verdicts on the whole request that already say this, or soon will. */
const OUTWEIGHING_VERDICTS: readonly string[] = [
  ResultType.Malicious,
  ResultType.Warning,
  ResultType.RequestInProgress,
];

/** Alerts about malicious or suspicious addresses in the request. */
export function useAddressTrustSignalAlerts(): Alert[] {
  const transaction = useTransactionMetadataRequest();
  const ownAccounts = useSelector(selectInternalAccounts);
  const results = useSelector(selectAddressScanResults);
  const isAllowed = useSelector(selectPreferences).securityAlertsEnabled;
  const verdict = useSecurityAlertResponse().securityAlertResponse?.result_type;

  const { chainId } = useConfirmationRequest();
  const signature = useSignatureRequest();
  const beneficiary = getBeneficiary(signature);
  const recipient = readTransfer(transaction)?.recipient;
  const calls = useRequestedCalls();
  // A readable transfer contributes its recipient alone. Otherwise each requested call is read,
  // and rows are assigned only if there is exactly one call.
  const parties: Party[] = recipient
    ? [{ address: recipient, field: RowAlertKey.FromToAddress }]
    : calls.flatMap((call) => readParties(call, calls.length === 1));
  if (beneficiary) {
    // The row depends on how the signature is understood: a recognized permit names a spender, any
    // other signed deal a recipient.
    const field = isRecognizedPermit(signature) ? RowAlertKey.Spender : RowAlertKey.FromToAddress;
    parties.push({ address: beneficiary, field });
    // A permit can name further spenders. They have no row of their own, so their alerts concern
    // the whole request.
    for (const address of getPermit(signature)?.otherSpenders ?? []) parties.push({ address });
  }
  // Many calls may go to one contract. Each address is scanned with a request of its own, and one call can name
  // thousands.
  const distinct = [...new Map(parties.map((party) => [party.address.toLowerCase(), party])).values()];
  // The limit is applied before the user's own accounts are dropped, so 100 distinct addresses
  // with 2 own ones lead to 98 scans. This keeps the cut in step with the length check for the
  // warning below. Without a chain no id can be formed, and nothing is scanned.
  const scanned = !chainId
    ? []
    : distinct
        .slice(0, MOST_SCANNED)
        .filter(({ address }) => !ownAccounts.some((account) => areAddressesEqual(account.address, address)))
        .map((party) => ({ ...party, id: toCaipAccountId(toEvmCaipChainId(chainId), party.address.toLowerCase()) }));
  // Joined into one string because effects compare dependencies by identity: the array is new on
  // each render and would start the scans again each time. With security alerts turned off the
  // string is empty, which stops the scans.
  const ids = isAllowed ? scanned.map(({ id }) => id).join() : '';

  // Splitting an empty string gives one empty item, so the filter is needed to avoid scanning an
  // empty id.
  useEffect(() => {
    for (const id of ids.split(',').filter(Boolean)) {
      void EngineHolder.context.PhishingController.scanAddress(id as ReturnType<typeof toCaipAccountId>);
    }
  }, [ids]);

  // This return must stay below the hooks, which have to run in the same order on every render.
  if (verdict && OUTWEIGHING_VERDICTS.includes(verdict)) return [];
  // A thief's address could be listed after a hundred harmless ones.
  const unscanned: Alert[] =
    isAllowed && distinct.length > MOST_SCANNED
      ? [
          {
            key: AlertKeys.AddressTrustSignalWarning,
            severity: Severity.Warning,
            title: strings('blockaid_banner.title.failed'),
            message: strings('alert_system.address_trust.too_many_message'),
          },
        ]
      : [];
  // The lower-cased address in the key keeps alerts apart, so two malicious addresses in one
  // request give two alerts.
  const known = scanned.flatMap(({ id, address, field }): Alert[] => {
    // Undefined until a scan has finished, in which case the address gives no alert yet.
    const result = results?.[id]?.scanResult.resultType;
    const suffix = address.toLowerCase();
    if (result === AddressScanResultType.Malicious) {
      return [
        {
          key: `${AlertKeys.AddressTrustSignalMalicious}_${suffix}`,
          field,
          severity: Severity.Danger,
          title: strings('alert_system.address_trust.malicious_title'),
          message: strings('alert_system.address_trust.malicious_message'),
          alertDetails: [address],
        },
      ];
    }
    if (result !== AddressScanResultType.Warning) return [];
    return [
      {
        key: `${AlertKeys.AddressTrustSignalWarning}_${suffix}`,
        field,
        severity: Severity.Warning,
        title: strings('alert_system.address_trust.warning_title'),
        message: strings('alert_system.address_trust.warning_message'),
        alertDetails: [address],
      },
    ];
  });
  return [...known, ...unscanned];
}

/** The called contract, the spender and the recipient of tokens. Only a single call has rows for them. */
function readParties(call: Pick<TransactionParams, 'to' | 'data'>, hasRows: boolean): Party[] {
  const spender = readApproval(call)?.spender;
  // `_to` is the name of the decoded argument. Data that cannot be parsed falls back to an empty
  // object, so the recipient is simply undefined.
  const { _to: recipient }: { _to?: string } = parseStandardTokenTransactionData(call.data)?.args ?? {};
  // Spreading `false` adds nothing, so `field` is absent, and not just undefined, when there are
  // no rows. The recipient never gets one.
  return [
    ...(call.to ? [{ address: call.to, ...(hasRows && { field: RowAlertKey.InteractingWith }) }] : []),
    ...(spender ? [{ address: spender, ...(hasRows && { field: RowAlertKey.Spender }) }] : []),
    ...(recipient ? [{ address: recipient }] : []),
  ];
}
