/*
 * Offers the fee levels, the site's suggestion and a custom form, and applies what the user picks.
 * The list and the form share one sheet, and `isCustom` switches between them. Both end in
 * `choose`, which updates the transaction, then the fee preference in the confirmation context,
 * and finally closes the sheet. The prices offered follow the transaction's format, so a legacy
 * transaction gets a single gas price.
 */
import type { BottomSheetRef } from '@nembra/design-system';
import type { Hex } from '@nembra/primitives';
import {
  GasFeeEstimateLevel,
  GasFeeEstimateType,
  type TransactionMeta,
  TransactionStatus,
  UserFeeLevel,
} from '@nembra/transaction-controller';
import { useRef, useState } from 'react';
import { strings } from '~/locales/i18n';
import { updateTransactionGasFees } from '~/util/transaction-controller';
import { useConfirmationContext } from '../../ConfirmationContext';
import { useTransactionMetadataRequest } from '../../request/useTransactionMetadataRequest';
import { ConfirmationSheet } from '../../sheets/ConfirmationSheet';
import { GasFeeModalSelectorsIDs } from '../../testIds';
import { type GasPrices, getPricesOfLevel } from '../calculateFee';
import { CustomFeeForm } from './CustomFeeForm';
import { GasOption } from './GasOption';
import type { ByField } from './readCustomFee';

/** A sheet for choosing a fee level or typing a fee. It fills its parent. */
export function GasFeeModal({ onClose }: { onClose?: () => void }) {
  const sheet = useRef<BottomSheetRef>(null);
  const transaction = useTransactionMetadataRequest();
  const { setFeePreference } = useConfirmationContext();
  const [isCustom, setIsCustom] = useState(false);
  // The fee can be changed before approval and while the transaction is submitted; in any other
  // state, or without a transaction, nothing is drawn.
  if (transaction?.status !== TransactionStatus.unapproved && transaction?.status !== TransactionStatus.submitted)
    return null;
  // The transaction's own format decides, not what the network supports.
  const isFeeMarket = transaction.txParams.gasPrice === undefined;

  const choose = (userFeeLevel: string, values: ByField<Hex>) => {
    // Levels and suggestions carry no gas, so this is true only if the custom form returns a limit
    // that differs from the current one.
    const userEditedGasLimit = values.gas !== undefined && values.gas !== transaction.txParams.gas;
    updateTransactionGasFees(transaction.id, { ...values, userFeeLevel, userEditedGasLimit });
    const { gasPrice, maxFeePerGas: maxBaseFee, maxPriorityFeePerGas: priorityFee } = values;
    // A custom preference includes its prices, but a level is kept by name alone. The site's
    // suggestion clears the preference, as its prices came with this one transaction.
    if (userFeeLevel === UserFeeLevel.CUSTOM) {
      setFeePreference(isFeeMarket ? { userFeeLevel, maxBaseFee, priorityFee } : { userFeeLevel, gasPrice });
    } else setFeePreference(userFeeLevel === UserFeeLevel.DAPP_SUGGESTED ? undefined : { userFeeLevel });
    sheet.current?.onCloseBottomSheet();
  };

  // The sheet's own scrolling is off for the form, which brings its own scroll view. Opening the
  // form changes nothing on the transaction until it is saved.
  return (
    <ConfirmationSheet
      ref={sheet}
      title={strings(isCustom ? 'confirm.fee.custom_title' : 'confirm.label.network_fee')}
      onBack={isCustom ? () => setIsCustom(false) : undefined}
      onClose={onClose}
      isScrollable={!isCustom}
      testID={GasFeeModalSelectorsIDs.CONTAINER}
    >
      {isCustom ? (
        <CustomFeeForm
          transaction={transaction}
          isFeeMarket={isFeeMarket}
          onSave={(values) => choose(UserFeeLevel.CUSTOM, values)}
        />
      ) : (
        <>
          {listOptions(transaction, isFeeMarket).map(({ level, prices }) => (
            <GasOption
              key={level}
              transaction={transaction}
              level={level}
              prices={prices}
              onPress={() => choose(level, prices)}
            />
          ))}
          <GasOption transaction={transaction} level={UserFeeLevel.CUSTOM} onPress={() => setIsCustom(true)} />
        </>
      )}
    </ConfirmationSheet>
  );
}

function listOptions({ gasFeeEstimates, dappSuggestedGasFees }: TransactionMeta, isFeeMarket: boolean) {
  const options: { level: string; prices: GasPrices }[] = [];
  if (gasFeeEstimates) {
    // With a single gas price every level would cost the same, so just the medium one is listed.
    const hasOnePrice = gasFeeEstimates.type === GasFeeEstimateType.GasPrice;
    for (const level of hasOnePrice ? [GasFeeEstimateLevel.Medium] : Object.values(GasFeeEstimateLevel)) {
      options.push({ level, prices: getPricesOfLevel(gasFeeEstimates, level, isFeeMarket) });
    }
  }
  // A lone gas price also serves as maximum fee and tip: a suggested gasPrice of 5 gives 5 and 5
  // for a fee market transaction, and a gasPrice of 5 for a legacy one.
  const { gasPrice, maxFeePerGas = gasPrice, maxPriorityFeePerGas = gasPrice } = dappSuggestedGasFees ?? {};
  // A maximum fee without a tip or a gas price is incomplete and adds no option.
  if (maxFeePerGas && maxPriorityFeePerGas) {
    const prices = isFeeMarket ? { maxFeePerGas, maxPriorityFeePerGas } : { gasPrice: maxFeePerGas };
    options.push({ level: UserFeeLevel.DAPP_SUGGESTED, prices });
  }
  return options;
}
