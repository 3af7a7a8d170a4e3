/*
 * Lists the ways to pay the fee and stores the chosen one on the transaction. The network's coin
 * comes first, unless the transaction excludes it, followed by the tokens offered for this
 * transaction. Each row gets a warning if the balance falls short, and a press saves the choice
 * and closes the sheet.
 */
import type { BottomSheetRef } from '@nembra/design-system';
import { areAddressesEqual, type Hex } from '@nembra/primitives';
import { useRef } from 'react';
import { NATIVE_TOKEN_ADDRESS } from '~/constants/tokens';
import { strings } from '~/locales/i18n';
import { updateSelectedGasFeeToken } from '~/util/transaction-controller';
import { useIsInsufficientBalance } from '../alerts/sources/useInsufficientBalanceAlert';
import { useTransactionMetadataRequest } from '../request/useTransactionMetadataRequest';
import { ConfirmationSheet } from '../sheets/ConfirmationSheet';
import { GasFeeTokenSelectorsIDs } from '../testIds';
import { GasFeeTokenListItem } from './GasFeeTokenListItem';
import { getMissingFeeTokenUnits } from './getMissingFeeTokenUnits';

/** A sheet for choosing how to pay the fee: in the network's coin or in a token. */
export function GasFeeTokenModal() {
  const sheet = useRef<BottomSheetRef>(null);
  const transaction = useTransactionMetadataRequest();
  const lacksCoins = useIsInsufficientBalance();
  if (!transaction) return null;
  // The empty default lets the list below be mapped when the transaction has no fee tokens.
  const { id, excludeNativeTokenForFee, gasFeeTokens = [], selectedGasFeeToken } = transaction;

  const choose = (tokenAddress: Hex | undefined) => {
    // An undefined address clears the selection, which is how the network's coin is stored.
    updateSelectedGasFeeToken(id, tokenAddress);
    sheet.current?.onCloseBottomSheet();
  };
  const warning = strings('confirm.fee.not_enough');

  // The coin is marked as selected when no token is. For a token, a single missing unit is enough
  // for the warning, while the coin relies on the insufficient balance check.
  return (
    <ConfirmationSheet ref={sheet} title={strings('confirm.fee.pay_with')} testID={GasFeeTokenSelectorsIDs.MODAL}>
      {excludeNativeTokenForFee ? null : (
        <GasFeeTokenListItem
          tokenAddress={NATIVE_TOKEN_ADDRESS}
          isSelected={!selectedGasFeeToken}
          warning={lacksCoins ? warning : undefined}
          onPress={() => choose(undefined)}
        />
      )}
      {gasFeeTokens.map((token) => (
        <GasFeeTokenListItem
          key={token.tokenAddress}
          tokenAddress={token.tokenAddress}
          isSelected={areAddressesEqual(token.tokenAddress, selectedGasFeeToken)}
          warning={getMissingFeeTokenUnits(transaction, token) > 0n ? warning : undefined}
          onPress={() => choose(token.tokenAddress)}
        />
      ))}
    </ConfirmationSheet>
  );
}
