/*
 * Compares the token amount being sent with what the fee leaves of the balance, and rewrites the
 * transfer's call data when it is too high. The new data returns through the transaction's
 * metadata, where the amount equals the rest and the comparison ends the cycle.
 */
import { areAddressesEqual, toHex } from '@nembra/primitives';
import { TransactionStatus, TransactionType } from '@nembra/transaction-controller';
import { useEffect, useState } from 'react';
import { AppLogger } from '~/util/logger';
import { updateEditableParams, updateSelectedGasFeeToken } from '~/util/transaction-controller';
import { generateTransferData } from '~/util/transactions';
import { readTransfer } from '../request/readTransfer';
import { useIsInternalConfirmation } from '../request/useConfirmationRequest';
import { useTransactionMetadataOrThrow } from '../request/useTransactionMetadataRequest';
import { useHasInsufficientBalance } from './useHasInsufficientBalance';

/**
 * Lowers a maximum token amount by the fee when the same token pays it. The amount never rises. Returns whether it is
 * about to change.
 */
export function useMaxTokenRefresher(maxValueMode: boolean): boolean {
  const transaction = useTransactionMetadataOrThrow();
  const isInternal = useIsInternalConfirmation();
  const { hasInsufficientBalance } = useHasInsufficientBalance();
  const [refused, setRefused] = useState<string>();
  const { id, gasFeeTokens, selectedGasFeeToken, status, type } = transaction;
  const isOn = isInternal && maxValueMode && type === TransactionType.tokenMethodTransfer;
  const transfer = isOn ? readTransfer(transaction) : undefined;
  const token = gasFeeTokens?.find(({ tokenAddress }) => areAddressesEqual(tokenAddress, transfer?.tokenAddress));

  // When the whole balance is sent, the wallet cannot select this token for the fee by itself.
  const pays =
    token &&
    (selectedGasFeeToken ? areAddressesEqual(selectedGasFeeToken, token.tokenAddress) : hasInsufficientBalance);
  // Zero also stands for "no change": the token does not pay, or the fee takes the whole balance.
  // With a balance of 100 and a fee of 3, the rest is 97, so an amount of 100 is lowered; if the
  // fee then falls to 2, 97 stays.
  const rest = token && pays ? BigInt(token.balance) - BigInt(token.amount) : 0n;
  const isOutdated = transfer && status === TransactionStatus.unapproved && rest > 0n && transfer.amount > rest;
  const data = isOutdated
    ? generateTransferData('transfer', { toAddress: transfer.recipient, amount: toHex(rest) })
    : undefined;
  // Data that failed once is not sent again, which would loop. A different fee gives different
  // data and is tried.
  const next = data === refused ? undefined : data;
  const payer = token?.tokenAddress;

  useEffect(() => {
    if (!next) return;
    // The amount goes first, since the token can pay the fee only once part of its balance is
    // free.
    updateEditableParams(id, { data: next, updateType: false })
      .then(() => updateSelectedGasFeeToken(id, payer))
      .catch((error) => {
        AppLogger.log('The amount could not follow the fee', error);
        setRefused(next);
      });
  }, [id, next, payer]);

  return next !== undefined;
}
