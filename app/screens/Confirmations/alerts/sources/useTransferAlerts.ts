/*
 * Checks a transfer's amount and recipient and collects an alert for each problem found. The
 * checks are independent, so one transfer can have several alerts, for example for a token balance
 * that is too low and for a burn address. Only the balance check blocks confirmation. Without a
 * transfer the list is empty.
 */
import { areAddressesEqual } from '@nembra/primitives';
import { useSelector } from 'react-redux';
import { LOWER_CASED_BURN_ADDRESSES } from '~/constants/burnAddresses';
import { strings } from '~/locales/i18n';
import { selectSingleTokenByAddressAndChainId } from '~/selectors/tokensController';
import type { RootState } from '~/store/types';
import { isVornOrderBurnTransaction } from '~/util/vorn';
import { useTokenAmount } from '../../amounts/TransferProvider';
import { useAddressPoisoningDetection } from '../../names/useAddressPoisoningDetection';
import { useConfirmationRequest } from '../../request/useConfirmationRequest';
import { useTransactionMetadataRequest } from '../../request/useTransactionMetadataRequest';
import { type Alert, AlertKeys, RowAlertKey, Severity } from '../types';

/** Alerts about the amount or the recipient of a transfer. */
export function useTransferAlerts(): Alert[] {
  const transfer = useTokenAmount();
  const { chainId } = useConfirmationRequest();
  const isMeantToBurn = isVornOrderBurnTransaction(useTransactionMetadataRequest());
  // Looks for a token in the user's list whose contract is the recipient. Without a transfer the
  // selector returns undefined and the lookup is skipped.
  const heldToken = useSelector(
    (state: RootState) => transfer && selectSingleTokenByAddressAndChainId(state, transfer.recipient, chainId),
  );
  const { bestMatch } = useAddressPoisoningDetection(transfer?.recipient);
  // Placed after the last hook, because an earlier return would change the order of hooks once a
  // transfer appears.
  if (!transfer) return [];
  const { amount, amountText, asset, balance, recipient, tokenAddress, tokenId } = transfer;
  const alerts: Alert[] = [];

  // Applies to tokens only, as native coins have no `tokenAddress`. An undefined balance is
  // unknown, not zero, and must not block. Sending 100 of 100 passes; 101 of 100 is blocked.
  if (tokenAddress && balance !== undefined && amount > balance) {
    alerts.push({
      key: AlertKeys.InsufficientTokenBalance,
      field: RowAlertKey.Amount,
      severity: Severity.Danger,
      isBlocking: true,
      title: strings('alert_system.insufficient_balance.title', { symbol: asset.displayName }),
      message: strings('alert_system.insufficient_balance.of_token', { symbol: asset.displayName }),
    });
  }
  // The message shows the raw integer amount instead. Transfers with a token id are left out, and
  // comparing with undefined also covers an id of 0. While the asset is pending, the missing text
  // may be temporary.
  if (amountText === undefined && tokenId === undefined && !asset.isPending) {
    alerts.push({
      key: AlertKeys.UnreadableAmount,
      field: RowAlertKey.Amount,
      severity: Severity.Warning,
      title: strings('alert_system.unreadable_amount.title'),
      message: strings('alert_system.unreadable_amount.message', { amount: amount.toString() }),
    });
  }
  // Shared by the three alerts about the recipient, so they land on the same row with the same
  // severity.
  const lostThere = { field: RowAlertKey.FromToAddress, severity: Severity.Danger };
  // The list is in lower case, so an address with mixed-case checksum letters would not match
  // without the conversion.
  if (LOWER_CASED_BURN_ADDRESSES.includes(recipient.toLowerCase()) && !isMeantToBurn) {
    alerts.push({
      ...lostThere,
      key: AlertKeys.BurnAddress,
      title: strings('alert_system.burn_address.title'),
      message: strings('alert_system.burn_address.message'),
    });
  }
  // The second test catches sending a token to its own contract even if that token is not in the
  // user's list.
  if (heldToken || areAddressesEqual(recipient, tokenAddress)) {
    alerts.push({
      ...lostThere,
      key: AlertKeys.TokenContractAddress,
      title: strings('alert_system.token_contract_address.title'),
      message: strings('alert_system.token_contract_address.message'),
    });
  }
  // The details hold the address that the recipient resembles, so that the two can be compared.
  if (bestMatch) {
    alerts.push({
      ...lostThere,
      key: AlertKeys.AddressPoisoning,
      title: strings('alert_system.address_poisoning.title'),
      message: strings('alert_system.address_poisoning.message'),
      alertDetails: [bestMatch.address],
    });
  }
  return alerts;
}
