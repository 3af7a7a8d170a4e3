/*
 * Lets the user type gas prices and a gas limit, and hands them over as hex values on saving. The
 * typed texts are the form's only state: on each render readCustomFee derives the values and
 * errors from them, and the highest fee follows from those values. Errors block saving, while
 * warnings about a low price or gas limit do not.
 */
import { Button, useTailwind } from '@nembra/design-system';
import { type Hex, hexWEIToDecGWEI } from '@nembra/primitives';
import type { TransactionMeta } from '@nembra/transaction-controller';
import { useState } from 'react';
import { ScrollView, View } from 'react-native';
import { locale, strings } from '~/locales/i18n';
import { withDecimalMark } from '~/util/amounts';
import { InfoRow } from '../../rows/InfoRow';
import { CostValue } from '../../rows/InfoValue';
import { GasFeeModalSelectorsIDs } from '../../testIds';
import { useFeeCalculations } from '../useFeeCalculations';
import { useGasFeeEstimates } from '../useGasFeeEstimates';
import { FeeInput, PriorityFeeInput } from './FeeInput';
import { type ByField, type FeeField, readCustomFee } from './readCustomFee';

export function CustomFeeForm({
  transaction,
  isFeeMarket,
  onSave,
}: {
  transaction: TransactionMeta;
  isFeeMarket: boolean;
  onSave: (values: ByField<Hex>) => void;
}) {
  const tw = useTailwind();
  const { gasFeeEstimates, baseFeeWei } = useGasFeeEstimates(transaction.networkClientId);
  // The initializer runs once, so later updates of the transaction do not overwrite what the user
  // has typed.
  const [typed, setTyped] = useState(() => toTexts(transaction, isFeeMarket));
  const { values, errors } = readCustomFee(typed);
  const isValid = Object.keys(errors).length === 0;
  // The typed values are laid over the transaction's own, which previews the fee without storing
  // anything. The result is hidden while a field has an error.
  const { maxFeeFiat, maxFeeNative } = useFeeCalculations({
    ...transaction,
    txParams: { ...transaction.txParams, ...values },
  });

  const priceField = isFeeMarket ? 'maxFeePerGas' : 'gasPrice';
  // A failed simulation gives no usable gas figure, so there is no warning then. Otherwise the
  // figure without the buffer is preferred to the gas used.
  const neededGas = transaction.simulationFails ? undefined : (transaction.gasLimitNoBuffer ?? transaction.gasUsed);
  // Gives each input its text, its change handler and its translated error, all under the same
  // field key.
  const bind = (field: FeeField) => ({
    value: typed[field] ?? '',
    onChange: (text: string) => setTyped({ ...typed, [field]: text }),
    error: errors[field] && strings(errors[field]),
  });

  return (
    <>
      <ScrollView contentContainerStyle={tw('px-6')} keyboardShouldPersistTaps="handled">
        <FeeInput
          field={priceField}
          {...bind(priceField)}
          warning={isBelow(values[priceField], baseFeeWei) ? strings('confirm.fee.below_base_fee') : undefined}
          hint={
            gasFeeEstimates &&
            strings('confirm.fee.base_fee_now', { price: withDecimalMark(locale, gasFeeEstimates.estimatedBaseFee) })
          }
        />
        {isFeeMarket ? <PriorityFeeInput {...bind('maxPriorityFeePerGas')} /> : null}
        <FeeInput
          field="gas"
          {...bind('gas')}
          warning={isBelow(values.gas, neededGas) ? strings('confirm.fee.below_needed_gas') : undefined}
        />
        <InfoRow label={strings('confirm.fee.at_most')}>
          {isValid ? <CostValue fiat={maxFeeFiat} native={maxFeeNative} /> : null}
        </InfoRow>
      </ScrollView>
      <View style={tw('px-6 pt-4')}>
        <Button
          size="lg"
          isFullWidth
          isDisabled={!isValid}
          onPress={() => onSave(values)}
          testID={GasFeeModalSelectorsIDs.SAVE_BUTTON}
        >
          {strings('confirm.save')}
        </Button>
      </View>
    </>
  );
}

function toTexts({ txParams }: TransactionMeta, isFeeMarket: boolean): ByField<string> {
  // The texts start in the form the user would type: 0x59682f00 is 1,500,000,000 wei, so the field
  // starts with "1.5", or "1,5" where the locale has a decimal comma.
  const inGwei = (field: FeeField) => withDecimalMark(locale, hexWEIToDecGWEI(txParams[field] ?? '0x0'));
  // Gas is a plain count, not a price: 0x5208 becomes "21000".
  const gas = BigInt(txParams.gas ?? 0).toString();
  return isFeeMarket
    ? { gas, maxFeePerGas: inGwei('maxFeePerGas'), maxPriorityFeePerGas: inGwei('maxPriorityFeePerGas') }
    : { gas, gasPrice: inGwei('gasPrice') };
}

/**
 * An unknown side gives false, so missing data causes no warning. Equal values are not below:
 * 21000 against a need of 21000 passes.
 */
function isBelow(value: Hex | undefined, limit: Hex | bigint | undefined): boolean {
  return value !== undefined && limit !== undefined && BigInt(value) < BigInt(limit);
}
