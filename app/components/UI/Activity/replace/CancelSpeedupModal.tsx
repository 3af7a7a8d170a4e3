import { describeNativeAsset } from '@nembra/activity-formatting';
import { BannerAlert, Box, Button, KeyValueRow, Skeleton, Text, TextColor, TextVariant } from '@nembra/design-system';
import { isUserRejection, toEvmCaipChainId } from '@nembra/primitives';
import { ALREADY_CONFIRMED, type TransactionMeta, TransactionStatus } from '@nembra/transaction-controller';
import { useMutation } from '@tanstack/react-query';
import { useRef } from 'react';
import { ScrollView } from 'react-native';
import { useSelector } from 'react-redux';
import { BottomSheet, type BottomSheetRef } from '~/component-library/components/BottomSheets/BottomSheet';
import { BottomSheetHeader } from '~/component-library/components/BottomSheets/BottomSheetHeader';
import { Engine } from '~/core/Engine';
import { skipHardwareWalletErrorIfReplacementSubmitted } from '~/core/HardwareWallets';
import { strings } from '~/locales/i18n';
import { selectTickerByChainId } from '~/selectors/networkController';
import { selectTransactionMetadataById } from '~/selectors/transactionController';
import type { RootState } from '~/store/types';
import { AppLogger } from '~/util/logger';
import { useParams } from '~/util/navigation/navUtils';
import { speedUpTransaction } from '~/util/transaction-controller';
import { AmountValue } from '../details/AmountValue';
import { useActivityAmounts } from '../source/useActivityAmounts';
import { CancelSpeedupSelectorsIDs } from '../testIds';
import { getHighestFeeWei } from './getBumpParamsForCancelSpeedup';
import { useCancelSpeedupGas } from './useCancelSpeedupGas';

/** Shows the cost of speeding up or cancelling a pending transaction, and does it. */
export function CancelSpeedupModal() {
  const sheet = useRef<BottomSheetRef>(null);
  const { transactionId, isCancel } = useParams<{ transactionId: string; isCancel: boolean }>();
  const transaction = useSelector((state: RootState) => selectTransactionMetadataById(state, transactionId));
  const title = strings(isCancel ? 'transactions.cancel_title' : 'transactions.speed_up_title');
  const close = () => sheet.current?.onCloseBottomSheet();

  return (
    <BottomSheet ref={sheet} accessibilityLabel={title} testID={CancelSpeedupSelectorsIDs.SHEET}>
      <BottomSheetHeader onClose={close}>{title}</BottomSheetHeader>
      {transaction?.status === TransactionStatus.submitted ? (
        <Replacement transaction={transaction} isCancel={isCancel} onDone={close} />
      ) : (
        <Box twClassName="gap-6 px-6">
          <Text color={TextColor.TextAlternative} testID={CancelSpeedupSelectorsIDs.PROBLEM}>
            {strings('transactions.no_longer_pending')}
          </Text>
          <Button size="lg" isFullWidth onPress={close}>
            {strings('controls.got_it')}
          </Button>
        </Box>
      )}
    </BottomSheet>
  );
}

type ReplacementProps = { transaction: TransactionMeta; isCancel: boolean; onDone(): void };

function Replacement({ transaction, isCancel, onDone }: ReplacementProps) {
  const { id, chainId } = transaction;
  const symbol = useSelector((state: RootState) => selectTickerByChainId(state, chainId));
  const coin = describeNativeAsset(toEvmCaipChainId(chainId), symbol);
  const amounts = useActivityAmounts(chainId, { isMaskable: false });
  const gas = useCancelSpeedupGas(transaction, isCancel);
  const toFee = (wei: bigint) => <AmountValue amounts={amounts} token={{ ...coin, amount: String(wei) }} isFee />;

  const replace = useMutation({
    mutationFn: () =>
      isCancel
        ? Engine.context.TransactionController.stopTransaction(id, gas?.gasValues)
        : speedUpTransaction(id, gas?.gasValues),
    onSuccess: onDone,
    onError: (error) => {
      if (skipHardwareWalletErrorIfReplacementSubmitted(id)(error)) onDone();
      else AppLogger.error(error, 'A pending transaction could not be replaced');
    },
    networkMode: 'always',
    retry: false,
  });

  const whyUnpayable = gas?.canPayFeeAlone ? 'nothing_left_for_fee' : 'cannot_pay';
  const unpayable = gas && !gas.canPay ? whyUnpayable : undefined;
  // A rejection on the signing device needs no message.
  const problem = replace.error && !isUserRejection(replace.error) ? nameFailure(replace.error) : unpayable;

  return (
    <>
      <ScrollView>
        <Box twClassName="gap-3 px-6">
          <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
            {strings(isCancel ? 'transactions.cancel_description' : 'transactions.speed_up_description')}
          </Text>
          <Box>
            <KeyValueRow keyLabel={strings('transactions.fee_so_far')} value={toFee(getHighestFeeWei(transaction))} />
            <KeyValueRow
              testID={CancelSpeedupSelectorsIDs.NEW_FEE_ROW}
              keyLabel={strings('transactions.new_fee')}
              value={gas ? toFee(getHighestFeeWei(transaction, gas.gasValues)) : <Skeleton height={20} width={120} />}
            />
            {gas && !gas.wait ? null : (
              <KeyValueRow
                keyLabel={strings('transactions.gas_modal.speed')}
                value={gas?.wait ?? <Skeleton height={20} width={80} />}
              />
            )}
          </Box>
          {problem ? (
            <BannerAlert
              severity="danger"
              description={strings(`transactions.${problem}`, { symbol: coin.symbol ?? '' })}
              testID={CancelSpeedupSelectorsIDs.PROBLEM}
            />
          ) : null}
        </Box>
      </ScrollView>
      <Box twClassName="px-6 pt-4">
        <Button
          size="lg"
          isFullWidth
          testID={CancelSpeedupSelectorsIDs.CONFIRM_BUTTON}
          isDisabled={!gas?.canPay}
          // Stays busy while the sheet closes, or a second press would replace the transaction again.
          isLoading={replace.isPending || replace.isSuccess}
          onPress={() => replace.mutate()}
        >
          {strings(isCancel ? 'transactions.cancel_confirm' : 'transaction.speed_up')}
        </Button>
      </Box>
    </>
  );
}

function nameFailure({ message }: Error) {
  if (message === ALREADY_CONFIRMED) return 'no_longer_pending';
  // The wallet's balance may be outdated, and trying again would not help.
  return /insufficient funds/i.test(message) ? 'cannot_pay' : 'replacement_failed';
}
